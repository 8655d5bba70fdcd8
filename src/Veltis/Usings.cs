// One line for each feature folder. The tests and the gallery compile this file too.
global using Veltis.Ar;
global using Veltis.Modes;
global using Veltis.Startup;
global using Veltis.Timeline;
global using Veltis.Content;
global using Veltis.Ui;
