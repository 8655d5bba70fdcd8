global using Authoring.Body;
global using Authoring.Body.Geometry;
global using Authoring.Records;
