# Writes the facts about a build into the game's data, one KEY=VALUE a line. Runs with every build that needs them.

# Raised with every release. Remote configuration can ask for a lowest one.
set(version 1)
# What players read.
set(bundle_version 1.0.0)

execute_process(COMMAND git rev-list --count HEAD WORKING_DIRECTORY ${SOURCE_FOLDER}
                OUTPUT_VARIABLE build_number OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
if(NOT build_number)
  set(build_number 0)
endif()
string(TIMESTAMP date "%Y-%m-%d %H:%M:%S" UTC)

set(file ${SOURCE_FOLDER}/data/texts/BuildInfo.txt)
# Several builds may run at a time, and a game may read the file meanwhile.
string(RANDOM LENGTH 8 random)
file(WRITE ${file}.${random} "VERSION=${version}
BUNDLE_VERSION=${bundle_version}
BAMBOO_VERSION=${build_number}
BUNDLE_ID=game.cafe
BUILD_DATE=${date}
PLATFORM=${PLATFORM}
SEASON_END=${SEASON_END}
DEFINES=${DEFINES}
")
file(RENAME ${file}.${random} ${file})
