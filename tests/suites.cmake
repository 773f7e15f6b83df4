# Read by ctest in the build folder. It runs a whole suite at a time: with the sanitizers, starting the program takes
# longer than most tests.
execute_process(COMMAND ./tests --gtest_list_tests OUTPUT_VARIABLE listing COMMAND_ERROR_IS_FATAL ANY)
string(REGEX MATCHALL "\n[A-Za-z0-9_/]+\\." suites "${listing}")
foreach(suite ${suites})
  string(REGEX REPLACE "[\n.]" "" suite ${suite})
  add_test(${suite} ./tests --gtest_brief=1 --gtest_filter=${suite}.*)
endforeach()
