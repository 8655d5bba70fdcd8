namespace Gallery.Body;

public static class BodyExamples
{
    [Example("lab-table", Width = 900, Height = 600)]
    private static void LabTable()
    {
        BodyScene.Build();
        World.Find("component")!.SetActive(false);
        TableObject.Required.Object.SetActive(true);
        TableObject.Required.Place(faceUp: true);

        // The camera is turned until the table, which stands behind the upright body, seems level.
        var rig = new SceneObject("Rig") { Euler = new Vector3(0, 90, 270) };
        var eye = new SceneObject("Camera", rig) { LocalEuler = new Vector3(28, 25, 0) };
        eye.Position = new Vector3(0, 0, 1.6f) - eye.Forward * 14;
        eye.Add(new Camera { Background = Color.Parse("#EDF0F2") });
        eye.Add<Light>();
    }
}
