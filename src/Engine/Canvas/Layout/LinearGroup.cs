/*
 * Sums the children's wishes along the main axis and takes the largest across it. Arrange handles
 * one axis per call and repeats that sum along the main axis, so placing follows the same numbers
 * as measuring. Both go through Wish, which hides whether the group controls a child's size, and
 * both kinds of placing end in PlaceInCell.
 */
namespace Engine.Canvas;

/// <summary>
/// Lines its children up, left to right or top to bottom. Each gets its minimum, then as much of its preferred size as there is
/// room for, then its flexible share of the rest.
/// </summary>
public class LinearGroup : LayoutGroup
{
    public bool Vertical { get; set => SetLayout(ref field, value); }
    public float Spacing { get; set => SetLayout(ref field, value); }

    /// <summary>Off leaves the children the width they have.</summary>
    public bool ControlWidth { get; set => SetLayout(ref field, value); } = true;
    public bool ControlHeight { get; set => SetLayout(ref field, value); } = true;

    /// <summary>Children share the spare width even when they did not ask for it.</summary>
    public bool ExpandWidth { get; set => SetLayout(ref field, value); }
    public bool ExpandHeight { get; set => SetLayout(ref field, value); }

    private int MainAxis => Vertical ? 1 : 0;

    public override LayoutSize Measure(int axis) => Total(Members(), axis);

    internal override void Arrange(int axis, Vector2 size)
    {
        // Along the main axis the padding stays in the room because Total counts it too; across,
        // it is taken off here.
        if (axis == MainAxis) ArrangeAlong(Members(), axis, size[axis]);
        else ArrangeAcross(Members(), axis, size[axis] - Padding.Sum(axis));
    }

    private LayoutSize Total(List<UiRect> members, int axis)
    {
        Vector3 total = default;
        foreach (var member in members)
        {
            var (min, preferred, flexible) = Wish(member, axis);
            Vector3 wish = new(min, preferred, flexible);
            total = axis == MainAxis ? total + wish : Vector3.Max(total, wish);
        }
        float gaps = Padding.Sum(axis) + (axis == MainAxis ? Spacing * Math.Max(0, members.Count - 1) : 0);
        return new(total.X + gaps, total.Y + gaps, total.Z);
    }

    private void ArrangeAlong(List<UiRect> members, int axis, float room)
    {
        var total = Total(members, axis);
        float spare = Math.Max(0, room - total.Preferred);
        // How far children get from minimum to preferred: two with 50 and 100 each, in a room of
        // 150 without gaps, give (150 - 100) / (200 - 100) = 0.5, so 75 each. Below the minimum it
        // stays 0 and the children overflow.
        float comfort = total.Preferred > total.Min ? Math.Clamp((room - total.Min) / (total.Preferred - total.Min), 0, 1) : 1;
        float share = total.Flexible > 0 ? spare / total.Flexible : 0;
        // Flexible children use up the spare room, so alignment shifts the line only when there
        // are none.
        float position = Padding.Lead(axis) + (total.Flexible > 0 ? 0 : spare * Alignment.Lead(axis));
        foreach (var member in members)
        {
            var wish = Wish(member, axis);
            float cell = float.Lerp(wish.Min, wish.Preferred, comfort) + wish.Flexible * share;
            PlaceInCell(member, axis, position, cell, cell);
            position += cell + Spacing;
        }
    }

    private void ArrangeAcross(List<UiRect> members, int axis, float room)
    {
        foreach (var member in members)
        {
            var wish = Wish(member, axis);
            // The minimum wins over the room, so a child can stick out of the group.
            float size = Math.Max(wish.Min, wish.Flexible > 0 ? room : Math.Min(room, wish.Preferred));
            PlaceInCell(member, axis, Padding.Lead(axis), room, size);
        }
    }

    private void PlaceInCell(UiRect member, int axis, float start, float cell, float size)
    {
        // A child whose size is not controlled keeps it and is only aligned within its cell, which
        // may be wider through expansion.
        if (!Controls(axis)) size = member.SizeDelta[axis];
        member.Place(axis, start + (cell - size) * Alignment.Lead(axis), size);
    }

    private LayoutSize Wish(UiRect member, int axis)
    {
        var wish = Controls(axis) ? member.Measure(axis) : new(member.SizeDelta[axis], member.SizeDelta[axis], 0);
        // Only a flexible value of exactly 0 opts out; no LayoutElement, or -1 for not set, still
        // expands.
        bool expands = (axis == 0 ? ExpandWidth : ExpandHeight) && member.Object.Get<LayoutElement>()?.Measure(axis).Flexible != 0;
        return expands ? wish with { Flexible = Math.Max(1, wish.Flexible) } : wish;
    }

    private bool Controls(int axis) => axis == 0 ? ControlWidth : ControlHeight;
}
