namespace Veltis.Search;

/// <summary>Sets the system buttons in two rows or in two columns.</summary>
public sealed class FilterSystemButtonsLayoutController : UiComponent
{
    private GridGroup gridLayout => Object.GetOrAdd<GridGroup>();

    public void SetGridSpacing(Vector2 newGridSpacing) => gridLayout.Spacing = newGridSpacing;

    public void SetLayoutSpecifications(Vector2 newMinimumLayout, Vector2 newPreferredLayout, bool stretchWidth)
    {
        var element = this.AtLeast(newMinimumLayout.X, newMinimumLayout.Y).Prefer(newPreferredLayout.X, newPreferredLayout.Y).Element();
        (element.FlexibleWidth, element.FlexibleHeight) = stretchWidth ? (1, -1) : (-1, 1);
    }

    public void SetToHorizontalLayout()
    {
        SetCells(columns: 6, height: FilterSystemButton.TileSize, (Space.L, 0));
        SetGridSpacing(new(40, 10));
        SetLayoutSpecifications(new(500, 156), new(650, 156), stretchWidth: true);
    }

    public void SetToVerticalLayout()
    {
        // The tiles reach into the wide gaps, so that six of them fit the height of a phone on its side.
        SetCells(columns: 2, height: 46, (Space.XS / 2, 0));
        SetGridSpacing(new(10, 40));
        SetLayoutSpecifications(new(173, 500), new(173, 590), stretchWidth: false);
    }

    private void SetCells(int columns, float height, Edges padding)
    {
        var grid = gridLayout;
        (grid.Columns, grid.CellSize, grid.Padding) = (columns, new(0, height), padding);
        (grid.StretchCells, grid.Alignment) = (true, Align.Center);
    }
}

/// <summary>Shapes the button that switches filtering on: upright beside the two rows, lying above the two columns.</summary>
public sealed class FilterOnButtonLayoutController(UiComponent funnelIconLayout) : UiComponent
{
    public void SetLayoutSpecifications(Vector2 newMinimumLayout, Vector2 newPreferredLayout) =>
        Size(this, newMinimumLayout, newPreferredLayout);

    public void SetIconLayoutSpecifications(Vector2 newMinumimLayout, Vector2 newPreferredLayout) =>
        Size(funnelIconLayout, newMinumimLayout, newPreferredLayout);

    public void SetToHorizontalLayout()
    {
        this.Column(0, new Edges(6, 25, 6, 25), Align.Center);
        SetLayoutSpecifications(new(100, 156), new(100, 156));
        SetIconLayoutSpecifications(default, new(40, 60));
    }

    public void SetToVerticalLayout()
    {
        this.Row(Space.XS, default, Align.Center);
        SetLayoutSpecifications(new(173, 70), new(173, 70));
        SetIconLayoutSpecifications(default, new(32, 47));
    }

    private static void Size(UiComponent ui, Vector2 least, Vector2 preferred) => ui.Sized(preferred.X, preferred.Y).AtLeast(least.X, least.Y);
}
