global using Authoring.Body;
global using Authoring.Body.Geometry;
global using Authoring.Body.Muscles;
global using Authoring.Body.Sculpting;
global using Authoring.Records;
global using Authoring.Body.Ligaments;
