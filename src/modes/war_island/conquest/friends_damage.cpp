#include "modes/war_island/conquest/friends_damage.h"

#include "battle/flow/current_battle.h"
#include "core/tables/written.h"
#include "core/ui/plain_text.h"
#include "engine/motion/animator.h"
#include "engine/scene/clock.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "heroes/hero_face.h"
#include "modes/war_island/conquest/conquest_texts.h"

using namespace engine;

REGISTER(FriendsDamage)

namespace {

constexpr float memory = 3;  // seconds that a plate stays after a hit

// Returns the model of the hero who represents the player in the party's room.
std::string modelOf(const std::string& nickname) {
  const auto& members = ConquestPartyManager::Instance()->UserList;
  const std::vector<std::string> models = conquest::representativesOf(members);
  for (std::size_t i = 0; i < members.size(); ++i)
    if (members[i].nickname == nickname) return models[i];
  return "";
}

}  // namespace

void FriendsDamage::show(const std::string& nickname, int damage) {
  Friend& striker = friends[nickname];
  if (!striker.plate) striker.plate = makePlate(nickname);
  striker.quietFor = 0;
  striker.plate->findByName("Damage")->get<Text>()->setText("-" + written(damage));
  striker.plate->setActive(true);
  striker.plate->get<Animator>()->play("on");
}

GameObject FriendsDamage::makePlate(const std::string& nickname) const {
  const GameObject plate = copy(Plate, object());
  plate->name = nickname;
  plate->findByName("Face")->get<Image>()->setSprite(HeroFace::GET_FACE_SPRITE(modelOf(nickname)));
  plate->findByName("Name")->get<Text>()->setText(plainText(nickname));
  return plate;
}

void FriendsDamage::onFrame() {
  for (auto& [nickname, striker] : friends)
    if ((striker.quietFor += gameClock().frameTime) > memory || battle::isOver()) striker.plate->setActive(false);
}
