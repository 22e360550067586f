# Writes the facts about a build into a text of the game, one KEY=VALUE a line. Runs with every build that needs them.

# "1.2.3" becomes 10203: the number that a remote configuration can ask for.
string(REPLACE "." ";" parts ${VERSION})
list(GET parts 0 major)
list(GET parts 1 minor)
list(GET parts 2 patch)
math(EXPR version_number "${major} * 10000 + ${minor} * 100 + ${patch}")

execute_process(COMMAND git rev-list --count HEAD WORKING_DIRECTORY ${SOURCE_FOLDER}
                OUTPUT_VARIABLE build_number OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
if(NOT build_number)
  set(build_number 0)
endif()
string(TIMESTAMP date "%Y-%m-%d %H:%M:%S" UTC)

if(NOT SEASON_END)
  string(TIMESTAMP now "%s" UTC)
  math(EXPR end "${now} + 28 * 24 * 60 * 60")
  # CMake only formats the present time, which this variable can replace.
  set(ENV{SOURCE_DATE_EPOCH} ${end})
  string(TIMESTAMP SEASON_END "%Y-%m-%d 23:59")
endif()

# Several builds may run at a time, and a game may read the file meanwhile.
string(RANDOM LENGTH 8 random)
file(WRITE ${FILE}.${random} "VERSION=${version_number}
BUNDLE_VERSION=${VERSION}
BAMBOO_VERSION=${build_number}
BUNDLE_ID=game.cafe
BUILD_DATE=${date}
PLATFORM=${PLATFORM}
SEASON_END=${SEASON_END}
DEFINES=${DEFINES}
")
file(RENAME ${FILE}.${random} ${FILE})
