# Reads the medians, the targets and the page, and prints the page with new tables between its two marks.
BEGIN { FS = "\t" }

FNR == 1 { ++file }

file == 1 { median[$1, $2] = $3; lowest[$1, $2] = $4; highest[$1, $2] = $5 }

file == 2 && /^(#|$)/ { next }
file == 2 && $1 == "table" { tables = tables "\n| " $2 " | No adverts | Target | Adverts | Target |\n|---|---|---|---|---|\n"; next }
file == 2 { tables = tables "| " $3 " | " cells($1, $2, $4) " | " cells($1 "-adverts", $2, $5) " |\n" }

file == 3 && /^<!-- end of measured/ { isOld = 0 }
file == 3 && !isOld { print }
file == 3 && /^<!-- measured/ { isOld = 1; print tables }

function number(way, value) {
  if (value == "-" || value == "") return "never"
  if (way !~ /^minutes/) return sprintf("%g", value)
  return sprintf(value + 0 < 20 && value != int(value) ? "%.1f" : "%.0f", value)
}

# What was measured, and the target. That is written "aim from to", with "-" for no aim.
function cells(way, name, target,    t, value, isHit) {
  split(target, t, " ")
  value = median[way, name]
  isHit = value ~ /[0-9]/ && value + 0 >= t[2] + 0 && value + 0 <= t[3] + 0
  return sprintf("**%s** (%s–%s)%s | %s", number(way, value), number(way, lowest[way, name]),
                 number(way, highest[way, name]), isHit ? "" : " **miss**", targetText(t[1], t[2], t[3]))
}

function targetText(aim, from, to,    range) {
  range = from == 0 ? "up to " to : from "–" to
  return aim == "-" ? range : aim " (" range ")"
}
