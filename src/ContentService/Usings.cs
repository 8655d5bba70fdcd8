global using ContentService.Local;
