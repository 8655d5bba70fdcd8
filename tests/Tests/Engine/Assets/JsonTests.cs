/*
 * Pins down how Json reads missing or mismatched values, how it writes keys and letters, and which
 * texts it refuses with null.
 */
namespace Tests.Engine.Assets;

public class JsonTests
{
    [Fact]
    public void WhatIsAbsentOrOfAnotherKindReadsAsEmpty()
    {
        // The key n occurs twice and the last one counts; its string "13" also reads as a number.
        var json = Json.Parse("""{"n":"12","t":3.5,"null":null,"list":[true],"n":"13"}""")!;

        Assert.Equal((13, "3.5", true), (json["n"].Int, json["t"].Text, json["list"][0].Bool));
        Assert.Equal("", json["t"]["deeper"][4]["still"].Text);
        Assert.False(json["null"].Exists || json["list"][1].Exists);
        Assert.Empty(json["n"].Items);
    }

    [Fact]
    public void KeysKeepTheirPlaceAndLettersAreWrittenAsTheyAre()
    {
        var shared = Json.Array(1, 0.5f);
        var json = Json.Object(("b", "old"), ("a", shared), ("c", shared));
        // Assigning to an existing key keeps its place, so b stays before a.
        json["b"] = "骨\u00a0\"\\\n\u0001";

        Assert.Equal("{\"b\":\"骨\u00a0\\\"\\\\\\n\\u0001\",\"a\":[1,0.5],\"c\":[1,0.5]}", json.ToString());
        Assert.Equal(json.ToString(), Json.Parse(json.ToString(indented: true))!.ToString());
    }

    /// <summary>
    /// Empty, unclosed, followed by more text, and half of a surrogate pair.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("{\"a\":1")]
    [InlineData("{} trailing")]
    [InlineData("[\"\\ud800\"]")]
    public void TextThatIsNotWholeIsRefused(string text) => Assert.Null(Json.Parse(text));
}
