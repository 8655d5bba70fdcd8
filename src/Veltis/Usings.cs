// One line for each feature folder. The tests and the gallery compile this file too.
global using Veltis.Ar;
global using Veltis.Body;
global using Veltis.Content;
global using Veltis.Core;
global using Veltis.Infobox;
global using Veltis.Input;
global using Veltis.Input.Gestures;
global using Veltis.Search;
global using Veltis.Selection;
global using Veltis.Services;
global using Veltis.Startup;
global using Veltis.Timeline;
global using Veltis.Toolbar;
global using Veltis.Ui;
