# When the seasonal café and its offer end for players who get no configuration from a server. A date that has passed
# closes the event on a device for good, so a package needs one at least two weeks past its last expected first start.
set(SEASON_END "" CACHE STRING "End of the seasonal event, as 2027-01-23 23:59. Empty: four weeks from now.")

function(choose_season_end)
  string(TIMESTAMP now "%s" UTC)
  math(EXPR end "${now} + 28 * 24 * 60 * 60")
  # CMake only formats the present time, which this variable can replace.
  set(usual_epoch "$ENV{SOURCE_DATE_EPOCH}")
  set(ENV{SOURCE_DATE_EPOCH} ${end})
  string(TIMESTAMP date "%Y-%m-%d 23:59")
  set(ENV{SOURCE_DATE_EPOCH} ${usual_epoch})
  set_property(CACHE SEASON_END PROPERTY VALUE "${date}")
endfunction()

if(NOT SEASON_END)
  choose_season_end()
endif()
