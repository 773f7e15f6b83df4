// Templates and clips call operations by name, even if the objects that the operation needs don't exist. Such calls
// must only be logged as errors, not crash the program.
#include "core/tables/missing_text.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "input_limits.h"
#include "online_test.h"

using namespace engine;

struct LoneOperationTest : OnlineTest {
  const TextsMayBeMissing someLeaveTheContent;

  void call(const ClassInfo& type, const Operation& operation, const Argument& argument) {
    const std::string name = type.name + "." + std::string(operation.name);
    const InputLimits limit(name);
    const GameObject lone = create("Lone");
    guarded(name, [&] { lone->add(type).call(operation.name, argument); });
    app->frame();
    destroy(lone);
    HttpAgent::DROP_ALL();
  }
};

TEST_F(LoneOperationTest, OperationsWithoutTheirObjectsDoNotCrash) {
  logIn();
  int operations = 0;
  for (const ClassInfo* const type : allClasses()) {
    if (!type->make) continue;
    for (const Operation& operation : type->operations()) {
      ++operations;
      for (const Argument& argument : {Argument(), Argument(-1), Argument(1000), Argument("a")})
        call(*type, operation, argument);
    }
  }
  EXPECT_GT(operations, 500);
}
