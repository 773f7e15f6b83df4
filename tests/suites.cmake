# Read by ctest in the build folder. Each entry runs a share of all tests, so that none takes much longer than the others.
foreach(share RANGE 63)
  add_test(tests.${share} ./tests --gtest_brief=1)
  set_tests_properties(tests.${share} PROPERTIES ENVIRONMENT "GTEST_TOTAL_SHARDS=64;GTEST_SHARD_INDEX=${share}")
endforeach()

# The client itself plays the tour, from the packed content. Roads take longest, so they begin first.
foreach(names roads languages)
  execute_process(COMMAND ./client --${names} OUTPUT_VARIABLE listing COMMAND_ERROR_IS_FATAL ANY)
  string(REGEX MATCHALL "[^\n]+" ${names} "${listing}")
endforeach()
set(widths 1560 1280)  # in turn
foreach(language ${languages})
  list(REVERSE widths)
  list(GET widths 0 width)
  foreach(road ${roads})
    add_test(tour.${road}.${language} ./client --tour tour/${language} --road ${road} --language ${language}
             --size ${width}x720)
    set_tests_properties(tour.${road}.${language} PROPERTIES COST 1000)
    if(NOT language STREQUAL eng)  # every screen is judged all the same
      set_tests_properties(tour.${road}.${language} PROPERTIES ENVIRONMENT WITHOUT_PICTURES=1)
    endif()
  endforeach()
endforeach()

# What benches play at length, in short: a hand without a plan on a bad line, and drawn battles of all modes.
add_test(hand_on_a_bad_line ./bench_hand 5 300 bad)
add_test(replays ./bench_replays 12)
set_tests_properties(hand_on_a_bad_line replays PROPERTIES COST 500
                     FAIL_REGULAR_EXPRESSION "(hand_findings|out_of_the_picture) [1-9]")

add_test(client_ends_in_order ${CMAKE_CURRENT_LIST_DIR}/client_ends_in_order)
