/*
 * Ships the grouping tables unchanged, through the copying in CopyStep.
 */
namespace Authoring;

public sealed class GroupingTablesStep() : CopyStep("grouping-tables.tsv", "grouping-tables.tsv");
