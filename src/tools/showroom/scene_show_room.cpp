/*
 * Sets up the services that battle units need, has both managers build their units, and then
 * answers the controls of the room. Each change of model passes through showModel, which refreshes
 * the information and the item panel before it raises modelChanged. Clips start in playClip;
 * playAniCam adds a moving camera, which stopSkillCamera replaces with the main one again. The
 * order in onStarted counts, since models, dummies and buttons are made from tables and from each
 * other's results.
 */
#include "tools/showroom/scene_show_room.h"

#include "battle/commands/command.h"
#include "battle/commands/command_sinks.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/fx/actor_fx_event_manager.h"
#include "battle/units/battle_actor_fx_event_manager.h"
#include "core/assets/resources.h"
#include "core/base/logger.h"
#include "data/player/ui_data_manager.h"
#include "data/tables/buff_script.h"
#include "data/tables/buff_string.h"
#include "engine/base/format.h"
#include "engine/device/input.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "engine/view/camera.h"
#include "engine/view/renderer.h"
#include "tools/showroom/show_room_models.h"
#include "tools/showroom/show_room_parts.h"

using namespace engine;

REGISTER(SceneShowRoom)

namespace {

// Buffs from this ID on get no button: 3999 is listed, 4000 isn't.
constexpr int firstUnlistedBuff = 4000;
constexpr float closestSize = 0.5f;  // 0 would switch the camera to perspective

// Set in onStarted. Until then, getBuffActive returns false.
Ref<SceneShowRoom> openRoom;

}  // namespace

bool SceneShowRoom::getBuffActive() { return openRoom && openRoom->buffActive; }

// Runs after SceneShowRoomInit has created the object pool.
void SceneShowRoom::onStarted() {
  openRoom = this;
  Logger::Init(true);
  Command::setCommand(std::make_shared<CommandLocal>());
  setTimeScale(1);
  ActorFxEventManager::setManager(true);
  // Hands over the function instead of its present result, so that a later buffActiveChange takes
  // effect, too.
  BattleActorFxEventManager::castsBuffs = getBuffActive;
  // Loads the tables, which addAllModels and listBuffs go through below.
  UIDataManager::Instance()->Init();
  modelManager->addAllModels();
  // The dummies come before the models, because ModelManager::InitModels ends with aim, which does
  // nothing without a dummy.
  targetManager->InitModels();
  modelManager->InitModels();
  showModel();
  setLight();
  listBuffs();
}

void SceneShowRoom::onFrame() {
  const Ref<SceneObject> under = elementAt(pointer().position());
  // Turning the wheel down enlarges the view, turning it up shrinks it to closestSize at least:
  // with a sensitivity of 0.25, a size of 0.6 would become 0.35 and is held at 0.5. Over an
  // element, the wheel doesn't zoom.
  if (const float wheel = input().wheel(); wheel != 0 && !under)
    mainCamera->orthographicSize =
        std::max(closestSize, mainCamera->orthographicSize + (wheel < 0 ? sensitivity : -sensitivity));
  // From the last field of an item's transform, Tab goes back to the first one instead of the next visible field.
  if (input().pressed(Key::Tab) && !input().held(Key::Shift) && inputs.back()->isFocused())
    after(0, [this] { inputs.front()->focus(); });
}

// ---- Clips

void SceneShowRoom::SetLoop(ClipPlayer& clips) const {
  clips.wrap = isLoop ? Wrap::loop : Wrap::once;
  for (const auto& state : clips.states()) state->wrap = Wrap::inherit;  // instead of StageAnimationHandler's modes
}

// Ends a running skill camera first, as the new clip would otherwise be seen through the camera of
// the previous one. The status text is written in both cases, so a message about a missing clip
// disappears with the next clip that exists.
void SceneShowRoom::playClip(const std::string& clip) {
  stopSkillCamera();
  ClipPlayer& clips = *modelManager->GetModel()->get<ClipPlayer>();
  status->setText(clips.state(clip) ? "" : "This model has no clip " + clip);
  clips.crossFade(clip);
  SetLoop(clips);
}

// The name appears only together with the skill camera. That camera is active here only if
// playAniCam found a camera clip, because playClip has switched it off before.
void SceneShowRoom::chainCamera() {
  playAniCam("chain");
  chainSkillName->setActive(skillCamera->object().active());
}

// Plays a clip of the model together with the camera movement that belongs to it. Without such a
// movement, the main camera stays active, as playClip has just restored it.
void SceneShowRoom::playAniCam(const std::string& aniname) {
  playClip(aniname);
  const GameObject model = modelManager->GetModel();
  if (isBaseInModel) CameraRoot->setPosition(model->position());
  skillCamera->object().resetLocal();
  const Ref<Clip> move = model->get<ActorFxEvent>()->cameraClip;
  if (!move) return;

  mainCamera->object().setActive(false);
  skillCamera->object().setActive(true);
  ClipPlayer& clips = *CameraAni->get<ClipPlayer>();
  clips.add(move, aniname);
  clips.play(aniname);
  SetLoop(clips);
  // A looping movement gets no end here: it lasts until the next clip or until LoopChange turns
  // looping off.
  if (!isLoop) after(move->length, &SceneShowRoom::stopSkillCamera);
}

void SceneShowRoom::stopSkillCamera() {
  // Drops the call that an earlier clip has scheduled. Otherwise, if a clip of 3 seconds were
  // followed by another after 2 seconds, the second would lose its camera after 1 second.
  cancel(&SceneShowRoom::stopSkillCamera);
  CameraAni->get<ClipPlayer>()->stop();
  mainCamera->object().setActive(true);
  skillCamera->object().setActive(false);
  chainSkillName->setActive(false);
}

// Clips read isLoop when they start, so a model's running clip keeps its mode until it is played
// again.
void SceneShowRoom::LoopChange() {
  isLoop = !isLoop;
  if (!isLoop) stopSkillCamera();
}

// ---- Models and dummies

void SceneShowRoom::NextModel() {
  modelManager->NextModel();
  showModel();
}

void SceneShowRoom::prevModel() {
  modelManager->PrevModel();
  showModel();
}

// The information panel shows numbers of vertices and triangles. A paper figure consists of cards, each with four
// vertices and two triangles.
void SceneShowRoom::showModel() {
  const GameObject model = modelManager->GetModel();
  // Hidden cards don't count: 30 active renderers give 120 vertices and 60 triangles.
  const int cards = int(model->getAllInChildren<Renderer>(SceneObject::Search::ActiveOnly).size());
  information->SetCharacter(model->name, {4 * cards, 2 * cards});
  status->setText("");
  // Must precede modelChanged: it takes off the item and resets the selected index, which
  // GlowInspector reads when it gets the event.
  heroSelect();
  modelChanged();
}

// Aims again, since the model would otherwise keep the dummy that has just been hidden as its
// target.
void SceneShowRoom::NextTarget() {
  targetManager->ChangeModel();
  modelManager->aim();
}

GameObject SceneShowRoom::GetNowTarget() const { return targetManager->GetTarget(); }
std::vector<GameObject> SceneShowRoom::GetNowTargets() const { return targetManager->GetTargets(); }
Vec3 SceneShowRoom::GetNowTargetPos() const { return targetManager->GetTargetPos(); }

// The positions are local, so each unit returns to the origin of its own manager.
void SceneShowRoom::ReSetPos() {
  for (const GameObject& unit : {modelManager->GetModel(), GetNowTarget()}) unit->setLocalPosition(Vec3(0));
}

// ---- The room

void SceneShowRoom::Rotate() { view->setLocalRotation(fromEuler(0, (1.5f - turnBar->value()) * 360, 0)); }

void SceneShowRoom::SetTimeScale() {
  // The middle of the slider, 0.5, gives normal speed, and 0.25 gives half of it.
  setTimeScale(2 * timeBar->value());
  timeText->setText(format("속도: {0:0.##}", 2 * timeBar->value()));
}

void SceneShowRoom::setLight() {
  // The old light goes in any case. If there is no group for the typed text, the room stays
  // without one; "3" stands for lightgroup/LightGroup3.
  destroy(playerLight);
  if (const GameObject lights = Resources::Load<SceneObject>("lightgroup/LightGroup" + mainStage->text()))
    playerLight = copy(lights);
}

void SceneShowRoom::listBuffs() {
  const GameObject pattern = buffList->find("Button");
  for (const int id : BuffScript::GET_KEY_ALL()) {
    if (id >= firstUnlistedBuff) continue;
    const GameObject button = copy(pattern, buffList);
    button->name = std::to_string(id);
    button->setActive(true);
    // A buff without an entry in BuffString keeps the text of the pattern.
    if (const auto words = BuffString::GET(int(BuffScript::GET(id)->Kind)))
      button->get<Text>()->setText(words->parameter);
    // Captures the ID by value, as the loop's variable no longer exists when the button is
    // clicked.
    button->get<Button>()->clicked.add(this, [this, id] { modelManager->addBuff(id); });
  }
}

void SceneShowRoom::removeAllBuff() { modelManager->removeAllBuff(); }
