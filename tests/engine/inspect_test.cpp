#include "engine/ui/inspect.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/app/app.h"
#include "engine/data/template.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"

using namespace engine;

TEST(Inspect, ReportsLayoutFaults) {
  App app;
  copy(buildObjects(R"({"name": "C", "Canvas": {}, "children": [
    {"name": "Fine", "Rectangle": {"anchor": "top left", "width": 200, "height": 60}, "Button": {}, "Text": {"text": "Go"}},
    {"name": "Out", "Rectangle": {"anchor": "top right", "at": [60, 0], "width": 200, "height": 60}, "Button": {}},
    {"name": "Parked", "Rectangle": {"anchor": "top", "at": [0, 200], "height": 60}, "Button": {}},
    {"name": "Upon", "Rectangle": {"anchor": "top left", "at": [150, -30], "width": 200, "height": 60}, "Button": {}},
    {"name": "Small", "Rectangle": {"anchor": "bottom", "width": 60, "height": 20},
      "Text": {"text": "What is far too long for it"}},
    {"name": "List", "Rectangle": {"anchor": "bottom left", "width": 200, "height": 200}, "ScrollView": {}, "children": [
      {"name": "Rows", "Column": {}, "children": [{"name": "Row", "Rectangle": {"height": 500}, "Button": {}}]}]}]})",
                    "faults", *templateRoot()));
  EXPECT_THAT(faultsInSight(),
              testing::ElementsAre("C(Clone)/Out sticks out of the picture", "C(Clone)/Upon lies upon C(Clone)/Fine",
                                   "C(Clone)/Small is too small for its text"));
}

TEST(Inspect, ReportsElementsOutsideTheirPanel) {
  App app;
  copy(buildObjects(R"({"name": "C", "Canvas": {}, "children": [
    {"name": "Box", "Rectangle": {"anchor": "center", "width": 300, "height": 200}, "Panel": {}, "children": [
      {"name": "Tabs", "Rectangle": {"anchor": "top left", "width": 120}, "Column": {"spacing": 0}, "children": [
        {"name": "First", "Rectangle": {"height": 80}, "Button": {}},
        {"name": "Second", "Rectangle": {"height": 80}, "Button": {}},
        {"name": "Third", "Rectangle": {"height": 80}, "Button": {}},
        {"name": "Fourth", "Rectangle": {"height": 80}, "Button": {}, "Text": {"text": "Go"}}]},
      {"name": "Words", "Rectangle": {"anchor": "right", "at": [20, 0], "width": 100}, "Text": {"text": "Go"}},
      {"name": "Badge", "Rectangle": {"anchor": "top right", "at": [8, 8]}, "Panel": {"style": "badge"}, "Text": {"text": "9"}},
      {"name": "Lock", "Rectangle": {"anchor": "bottom right", "at": [8, -8], "width": 30, "height": 30}, "Image": {}},
      {"name": "Tools", "Rectangle": {"anchor": "top", "at": [0, 90]}, "Row": {}, "children": [
        {"name": "Tool", "Button": {}}]},
      {"name": "List", "Rectangle": {"anchor": "bottom right", "width": 100, "height": 60}, "ScrollView": {}, "children": [
        {"name": "Rows", "Column": {}, "children": [{"name": "Row", "Rectangle": {"height": 400}, "Button": {}}]}]}]},
    {"name": "Card", "Rectangle": {"anchor": "left", "at": [20, 0], "width": 100, "height": 100}, "Panel": {}, "children": [
      {"name": "Frame", "Rectangle": {"anchor": "stretch", "margin": "-4"}, "Button": {"style": "none"}}]}]})",
                    "faults", *templateRoot()));
  EXPECT_THAT(faultsInSight(), testing::ElementsAre("C(Clone)/Box/Tabs/Third hangs out of C(Clone)/Box",
                                                    "C(Clone)/Box/Tabs/Fourth hangs out of C(Clone)/Box",
                                                    "C(Clone)/Box/Words hangs out of C(Clone)/Box"));
}

TEST(Inspect, ScrollViewsAndMissingTexts) {
  App app;
  const Ref<SceneObject> canvas = copy(buildObjects(R"({"name": "C", "Canvas": {}, "children": [
    {"name": "Below", "Rectangle": {"anchor": "top left", "at": [0, -200], "width": 200, "height": 200}, "Button": {}},
    {"name": "Label", "Rectangle": {"anchor": "top"}, "Text": {}},
    {"name": "List", "Rectangle": {"anchor": "top left", "width": 200, "height": 200}, "ScrollView": {}, "children": [
      {"name": "Rows", "Rectangle": {"height": 900}, "children": [
        {"name": "Wide", "Rectangle": {"anchor": "top left", "width": 260, "height": 60}, "Button": {}},
        {"name": "Small", "Rectangle": {"anchor": "top left", "at": [0, -70], "width": 60, "height": 20},
          "Text": {"text": "What is far too long for it"}},
        {"name": "HalfSeen", "Rectangle": {"anchor": "top left", "at": [0, -170], "width": 160, "height": 60}, "Button": {}},
        {"name": "Unseen", "Rectangle": {"anchor": "bottom left", "width": 260, "height": 60}, "Button": {}}]}]}]})",
                                                    "faults", *templateRoot()));
  canvas->find("Label")->get<Text>()->setMissingKey("TITLE");
  EXPECT_THAT(faultsInSight(), testing::ElementsAre("C(Clone)/Label is empty: there is no text TITLE",
                                                    "C(Clone)/List/Rows/Wide sticks out of C(Clone)/List",
                                                    "C(Clone)/List/Rows/Small is too small for its text"));
}
