namespace ContentService.Tools.SourceText;

// What a scanner of script source finds. The records do not interpret their line numbers.

public sealed record MyScript(string name, string path);

public sealed record MyEnum(string name, string[] elements);

public sealed record Number(string value, int line, int index, string type = "")
{
    public bool isTypeKnown => type != "";
}

public sealed record Variable(string name, string type, bool isArray, bool tryInferType = false, int startLine = 0, int endLine = 0);

/// <param name="returning">The names of the variables that it returns.</param>
public sealed record Method(string name, string type, int headerLine, int openingBraceLine, int closingBraceLine,
    bool returnVariableFound, List<string> returning, bool returnComparisonFound)
{
    public string access { get; set; } = "";
    public List<Variable> variables { get; } = [];
}

public sealed record ForForeach(int headerLine, int openingBraceLine, int closingBraceLine)
{
    public List<Variable> variables { get; } = [];
}
