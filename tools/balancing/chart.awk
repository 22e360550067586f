# Reads the medians and draws the income as an SVG picture: by minutes of unbroken play, and by days of four visits.
BEGIN { FS = "\t"; WIDTH = 380; HEIGHT = 300; TOP = 70; PLAIN = "#4BA3DC"; ADVERTS = "#E8643C" }

# Runs end at different times. A line ends where the first of its seeds does.
$2 ~ /^money a second until / {
  if (!($1 in seeds)) seeds[$1] = $6
  if ($6 < seeds[$1] || $3 <= 0) next
  n = ++points[$1]
  minute[$1, n] = substr($2, length("money a second until ") + 1)
  income[$1, n] = $3
}

function label(x, y, anchor, words, more) {
  printf "<text x='%.1f' y='%.1f' text-anchor='%s' %s>%s</text>\n", x, y, anchor, more, words
}

function rule(x1, y1, x2, y2) { printf "<path d='M%.1f %.1fL%.1f %.1f' stroke='#EBD6B6'/>\n", x1, y1, x2, y2 }

function amount(power) { return 10 ^ (power % 3) substr(" kMBT", int(power / 3) + 1, 1) }

function xOf(time) { return left + WIDTH * time / lastTime }
function yOf(power) { return TOP + HEIGHT * (highPower - power) / (highPower - lowPower) }

function axes(title, unit, timeStep,    power, time) {
  label(left, TOP - 14, "start", title, "font-weight='bold'")
  for (power = lowPower; power <= highPower; ++power) {
    rule(left, yOf(power), left + WIDTH, yOf(power))
    label(left - 8, yOf(power) + 4, "end", amount(power))
  }
  for (time = 0; time <= lastTime; time += timeStep) {
    rule(xOf(time), TOP, xOf(time), TOP + HEIGHT)
    label(xOf(time), TOP + HEIGHT + 18, "middle", time)
  }
  label(left + WIDTH / 2, TOP + HEIGHT + 38, "middle", unit)
}

function line(way, colour, minutesPerUnit, seconds,    i, path) {
  for (i = 1; i <= points[way] && minute[way, i] / minutesPerUnit <= lastTime; ++i)
    path = path sprintf(" %.1f,%.1f", xOf(minute[way, i] / minutesPerUnit), yOf(log(income[way, i] * seconds) / log(10)))
  printf "<polyline points='%s' fill='none' stroke='%s' stroke-width='2.5' stroke-linejoin='round'/>\n", path, colour
}

END {
  print "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 920 425' font-family='sans-serif' font-size='13' fill='#3E2217'>"
  print "<rect width='920' height='425' rx='12' fill='#FFFDF8'/>"
  label(60, 26, "start", "━ no adverts", "fill='" PLAIN "'")
  label(170, 26, "start", "━ adverts", "fill='" ADVERTS "'")

  left = 60; lastTime = 240; lowPower = 1; highPower = 6
  axes("Unbroken play: money a second", "minutes", 30)
  line("minutes", PLAIN, 1, 1)
  line("minutes-adverts", ADVERTS, 1, 1)

  MINUTES_A_DAY = 40
  left = 520; lastTime = 30; lowPower = 6; highPower = 12
  axes("Four visits a day: money a day, with offline earnings", "days", 5)
  line("days", PLAIN, MINUTES_A_DAY, MINUTES_A_DAY * 60)
  line("days-adverts", ADVERTS, MINUTES_A_DAY, MINUTES_A_DAY * 60)
  print "</svg>"
}
