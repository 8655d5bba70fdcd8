global using Authoring.Body.Geometry;
global using Authoring.Body.Ligaments;
global using Authoring.Body.Muscles;
global using Authoring.Body.Sculpting;
global using Authoring.Body;
global using Authoring.Models;
global using Authoring.Records;
