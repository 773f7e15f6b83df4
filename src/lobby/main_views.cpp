#include "lobby/main_views.h"

#include "engine/data/json.h"

namespace {

struct InitData {
  bool onGoggle;
  std::string View;
  int data;
  FIELDS(onGoggle, View, data)
};

}  // namespace

std::string MainViews::BuildInitData(bool onGoggle, const std::string& view, int data) {
  return engine::toJson(InitData{onGoggle, view, data});
}
