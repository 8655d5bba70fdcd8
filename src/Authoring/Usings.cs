global using Authoring.Body;
global using Authoring.Body.Geometry;
global using Authoring.Body.Sculpting;
global using Authoring.Records;
