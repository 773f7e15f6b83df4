// The screen on which every battle ends. So far it says how it went, and leads home.
#pragma once

#include <memory>
#include <string>

#include "engine/scene/component.h"

class ResultUIData;
namespace engine {
class Text;
}

class ResultUIManager : public engine::Component {
  COMPONENT(ResultUIManager, engine::Component)

  engine::Ref<engine::Text> resultTitle, stageName;
  FIELDS(resultTitle, stageName)

  std::shared_ptr<ResultUIData> resultUiData;  // none until it opens
  std::string bossPrefabName;

  void SetBossPrefabName(const std::string& name) { bossPrefabName = name; }
  void ResultOn(const std::shared_ptr<ResultUIData>& record, int pointCompare);
  void StopAutoRetry() {}  // so far it repeats nothing
  void ReturnMain();
  OPERATIONS(ReturnMain)
};
