using System.Globalization;

namespace Tests.Input;

/// <summary>
/// Acts out gestures written in short. Frames are parted by ";", and a frame that ends in "*5" happens five times.
/// "+Z" and "-Z" press and release a key, "+left" and "-left" a mouse button; "@x,y" puts the mouse somewhere and "x,y" moves it
/// by so much; "1@x,y" puts finger 1 down, "1>x,y" moves it by so much, "1^" lifts it and "1!" cancels it; "~2" turns the wheel.
/// </summary>
internal sealed class Hands
{
    private readonly Dictionary<int, Vector2> fingers = [];

    public void Do(string frames)
    {
        foreach (string frame in frames.Split(';'))
        {
            string[] parts = frame.Split('*');
            for (int i = 0; i < (parts.Length > 1 ? int.Parse(parts[1]) : 1); i++)
            {
                foreach (string word in parts[0].Split(' ', StringSplitOptions.RemoveEmptyEntries))
                    Inputs.Post(Read(word));
                do World.Step();
                while (Inputs.HasBacklog);
            }
        }
    }

    private static Vector2 Point(string text) =>
        new([.. text.Split(',').Select(number => float.Parse(number, CultureInfo.InvariantCulture))]);

    private InputEvent Read(string word) => word switch
    {
        ['@', .. var place] => new MouseMoveEvent(Point(place)),
        ['~', .. var notches] => new WheelEvent(Point("0," + notches)),
        ['+' or '-', >= 'a', ..] => new MouseButtonEvent(Enum.Parse<MouseButton>(word[1..], ignoreCase: true), word[0] == '+'),
        ['+' or '-', >= 'A', ..] => new KeyEvent(Enum.Parse<Key>(word[1..]), word[0] == '+'),
        [var finger, '@', .. var place] => new TouchEvent(finger, TouchPhase.Began, fingers[finger] = Point(place)),
        [var finger, '>', .. var way] => new TouchEvent(finger, TouchPhase.Moved, fingers[finger] += Point(way)),
        [var finger, '^'] => new TouchEvent(finger, TouchPhase.Ended, fingers[finger]),
        [var finger, '!'] => new TouchEvent(finger, TouchPhase.Canceled, fingers[finger]),
        _ => new MouseMoveEvent(Inputs.MousePosition + Point(word)),
    };
}
