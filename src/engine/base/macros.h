// ENGINE_EACH(macro, arguments...) applies a macro to each argument, of which there can be about 300. An argument can
// be a pair: (member, "key").
#pragma once

#define ENGINE_PARENS ()
#define ENGINE_EXPAND(...) ENGINE_EXPAND4(ENGINE_EXPAND4(ENGINE_EXPAND4(ENGINE_EXPAND4(__VA_ARGS__))))
#define ENGINE_EXPAND4(...) ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(__VA_ARGS__))))
#define ENGINE_EXPAND3(...) ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(__VA_ARGS__))))
#define ENGINE_EXPAND2(...) ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(__VA_ARGS__))))
#define ENGINE_EXPAND1(...) __VA_ARGS__

#define ENGINE_EACH(macro, ...) __VA_OPT__(ENGINE_EXPAND(ENGINE_EACH_STEP(macro, __VA_ARGS__)))
#define ENGINE_EACH_STEP(macro, first, ...) \
  ENGINE_ONE(macro, first) __VA_OPT__(ENGINE_EACH_AGAIN ENGINE_PARENS(macro, __VA_ARGS__))
#define ENGINE_EACH_AGAIN() ENGINE_EACH_STEP

// member → macro(member, "member"); (member, "key") → macro(member, "key")
#define ENGINE_ONE(macro, item) ENGINE_JOIN(ENGINE_ONE_, ENGINE_IS_PAIR(item))(macro, item)
#define ENGINE_ONE_0(macro, item) macro(item, #item)
#define ENGINE_ONE_1(macro, item) ENGINE_CALL(macro, ENGINE_UNWRAP item)
#define ENGINE_CALL(macro, ...) macro(__VA_ARGS__)
#define ENGINE_UNWRAP(...) __VA_ARGS__
#define ENGINE_JOIN(a, b) ENGINE_JOIN_(a, b)
#define ENGINE_JOIN_(a, b) a##b
#define ENGINE_IS_PAIR(item) ENGINE_SECOND(ENGINE_PAIR_PROBE item, 0)
#define ENGINE_PAIR_PROBE(...) ~, 1
#define ENGINE_SECOND(...) ENGINE_SECOND_(__VA_ARGS__)
#define ENGINE_SECOND_(first, second, ...) second
