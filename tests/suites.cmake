# Lists the tests for ctest, which reads this file in the build folder. The GoogleTest tests are split into 64 entries
# that take about the same time. Each names its tests as they start, so that the log of one that timed out ends with the
# test that hung.
foreach(share RANGE 63)
  add_test(tests.${share} ./tests)
  set_tests_properties(tests.${share} PROPERTIES ENVIRONMENT "GTEST_TOTAL_SHARDS=64;GTEST_SHARD_INDEX=${share}")
endforeach()

# The tour, with the packed content: an entry for each road and language. They take longest, so they start first.
# Pictures are only saved in English.
execute_process(COMMAND ./play_tour OUTPUT_VARIABLE listing COMMAND_ERROR_IS_FATAL ANY)
string(REGEX MATCHALL "[^\n]+" listing "${listing}")
foreach(line ${listing})
  string(REPLACE " " . name ${line})
  separate_arguments(line)
  add_test(tour.${name} ./play_tour ${line})
  set_tests_properties(tour.${name} PROPERTIES COST 1000)
  if(name MATCHES "eng$")
    set_tests_properties(tour.${name} PROPERTIES ENVIRONMENT PICTURES=tour)
  endif()
endforeach()

# Short runs of two benches: random input on an unreliable network, and random battles of all modes.
add_test(random_input ./bench_random_input 5 300 unreliable)
add_test(replays ./bench_replays 12)
set_tests_properties(random_input replays PROPERTIES COST 500
                     FAIL_REGULAR_EXPRESSION "(input_findings|out_of_the_picture) [1-9]")

add_test(client_ends_in_order ${CMAKE_CURRENT_LIST_DIR}/client_ends_in_order)
