// One line for each feature folder. The tests and the gallery compile this file too.
global using Veltis.Ar;
global using Veltis.Infobox;
global using Veltis.Input;
global using Veltis.Input.Gestures;
global using Veltis.Body;
global using Veltis.Modes;
global using Veltis.Startup;
global using Veltis.Timeline;
global using Veltis.Content;
global using Veltis.Ui;
global using Veltis.Selection;
global using Veltis.Content.Search;
global using Veltis.Toolbar;
global using Veltis.Services;
