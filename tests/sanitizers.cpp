// Default options of the sanitizers, for all ways to run the tests. Environment variables can override them.

extern "C" {

// Component classes register themselves from static objects, whose order must not matter. Reports show the last five
// functions that led to an allocation; all thirty would take a fifth of the tests' time.
const char* __asan_default_options() { return "strict_init_order=1:strict_string_checks=1:malloc_context_size=5"; }
const char* __ubsan_default_options() { return "print_stacktrace=1"; }

}  // extern "C"
