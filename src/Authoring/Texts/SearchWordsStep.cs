/*
 * Passes one file name to CopyStep for both source and result.
 */
namespace Authoring.Texts;

public sealed class SearchWordsStep() : CopyStep("search-words.tsv", "search-words.tsv");
