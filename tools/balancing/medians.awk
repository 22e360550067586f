# Reads the robot's reports, named WAY.SEED, and prints for each figure: way, name, median, lowest, highest, and how
# many of the reports have it. A milestone that was not reached counts as later than all others, and is printed as "-".
BEGIN { FS = " *\t"; OFS = "\t"; NEVER = 1e300 }

FNR == 1 { way = FILENAME; sub(/.*\//, "", way); sub(/\..*/, "", way) }

{
  figure = way OFS $1
  if (!(figure in count)) figures[++figureCount] = figure
  value = $2 == "-" ? NEVER : $2 + 0
  for (i = ++count[figure]; i > 1 && sorted[figure, i - 1] > value; --i) sorted[figure, i] = sorted[figure, i - 1]
  sorted[figure, i] = value
}

function text(value) { return value == NEVER ? "-" : sprintf("%.2f", value) }

END {
  for (f = 1; f <= figureCount; ++f) {
    figure = figures[f]
    n = count[figure]
    print figure, text(sorted[figure, int(n / 2) + 1]), text(sorted[figure, 1]), text(sorted[figure, n]), n
  }
}
