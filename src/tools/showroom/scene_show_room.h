// Developer scene "ShowRoom". It shows one model at a time, which plays its clips at a dummy, gets buffs, and holds
// items whose position can be edited.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/base/singleton.h"
#include "engine/base/math.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/slider.h"
#include "engine/ui/text_input.h"
#include "engine/ui/toggle.h"

class ModelManager;
class ShowRoomInfo;
class TargetManager;

class SceneShowRoom : public Singleton<SceneShowRoom> {
  COMPONENT(SceneShowRoom, Singleton<SceneShowRoom>)

  engine::Ref<ModelManager> modelManager;
  engine::Ref<TargetManager> targetManager;
  engine::Ref<ShowRoomInfo> information;
  engine::Ref<engine::Camera> mainCamera, skillCamera;
  GameObject view, CameraRoot, CameraAni, buffList, chainSkillName, setTransfrom, nothingItem, notHero;
  engine::Ref<engine::Slider> turnBar, timeBar;
  engine::Ref<engine::Text> timeText, status;
  engine::Ref<engine::TextInput> mainStage;
  engine::Ref<engine::Dropdown> ItemSelect;
  engine::Ref<engine::Toggle> leftHand, rightHand, bone, togglePosition, toggleRotation, toggleScale;
  std::vector<engine::Ref<engine::TextInput>> inputs;  // for x, y and z
  float sensitivity = 0.25f;  // change of the camera's size in each frame in which the wheel turns
  FIELDS(modelManager, targetManager, information, mainCamera, skillCamera, view, CameraRoot, CameraAni, buffList,
         chainSkillName, setTransfrom, nothingItem, notHero, turnBar, timeBar, timeText, status, mainStage, ItemSelect,
         leftHand, rightHand, bone, togglePosition, toggleRotation, toggleScale, inputs, sensitivity)

  engine::Event<> modelChanged;

  // Whether skills cast their buffs. False without a show room. Static, as Instance() would create one.
  static bool getBuffActive();

  void playClip(const std::string& clip);  // such as "damage" or "skill3"
  void chainCamera();
  void playAniCam(const std::string& aniname);
  void LoopChange();
  void SetBaseModel() { isBaseInModel = !isBaseInModel; }
  void NextModel();
  void prevModel();
  void NextTarget();
  void Rotate();
  void SetTimeScale();
  void ReSetPos();
  void setLight();
  void buffActiveChange() { buffActive = !buffActive; }
  void removeAllBuff();

  // ---- The item panel
  void changeItem();
  void equipHand();
  void toggleChange();
  void changeValue();
  void clickSave();

  OPERATIONS(playClip, chainCamera, playAniCam, LoopChange, SetBaseModel, NextModel, prevModel, NextTarget, Rotate,
             SetTimeScale, ReSetPos, setLight, buffActiveChange, removeAllBuff, changeItem, equipHand, toggleChange,
             changeValue, clickSave)

  GameObject GetNowTarget() const;
  std::vector<GameObject> GetNowTargets() const;
  engine::Vec3 GetNowTargetPos() const;

  void onStarted() override;
  void onFrame() override;

 private:
  void SetLoop(engine::ClipPlayer& clips) const;
  void stopSkillCamera();
  void listBuffs();
  void showModel();
  void heroSelect();

  bool isLoop = false, isBaseInModel = false, buffActive = true;
  GameObject playerLight;
  bool changingToggleValue = false;
};
