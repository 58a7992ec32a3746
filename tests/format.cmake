# Every file stands as .clang-format says; `clang-format-16 -i FILE` brings it there.
file(GLOB_RECURSE sources ${SOURCE}/src/*.h ${SOURCE}/src/*.cpp ${SOURCE}/tests/*.h ${SOURCE}/tests/*.cpp
  ${SOURCE}/bench/*.h ${SOURCE}/bench/*.cpp)
execute_process(COMMAND clang-format-16 --dry-run --Werror ${sources} COMMAND_ERROR_IS_FATAL ANY)
