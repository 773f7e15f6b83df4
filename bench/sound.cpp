// Measures how loud the lobby and four battles are, played into memory. With DIARY set, prints how often the most
// frequent effects were played.
#include <cstdlib>
#include <filesystem>
#include <map>

#include "battle/chain/chain_attack_controller.h"
#include "bench.h"
#include "engine/audio/sound_device.h"
#include "engine/scene/clock.h"
#include "fighter.h"
#include "loudness.h"

using namespace engine;

namespace {

bool isMusic(const Voice& voice) { return voice.sound->name.find("BGM_") != std::string::npos; }
std::string nameOf(const Voice& voice) { return voice.sound->name.substr(voice.sound->name.rfind('/') + 1); }

// Replaces the sound card. `hear` mixes the sound up to the game's current time.
class Tape : public SoundDevice {
 public:
  struct Recording {
    bench::Loudness whole, music, effects;
    int atFullScale = 0;
    double seconds = 0;
    std::map<std::string, int> starts;  // of each effect

    // Returns by how many decibels effects are louder than the music: the median, without moments of silence.
    double effectsOverMusic() const {
      const std::vector<double> loud = effects.moments(), behind = music.moments();
      std::vector<double> over;
      for (std::size_t i = 0; i < loud.size(); ++i)
        if (loud[i] > -45 && behind[i] > -45) over.push_back(loud[i] - behind[i]);
      if (over.empty()) return 0;
      std::ranges::nth_element(over, over.begin() + long(over.size() / 2));
      return over[over.size() / 2];
    }
  };

  // Starts a new recording; sounds that already play continue.
  void begin() {
    recording = {};
    heard = begun = gameClock().realTime;
  }
  void hear() {
    const auto samples = std::size_t((gameClock().realTime - heard) * samplesPerSecond);
    heard += double(samples) / samplesPerSecond;
    // Each mixer advances the voices, so their positions are restored for the next mixer.
    struct Place {
      std::size_t next;
      float gain;
    };
    std::vector<Place> places;
    for (const auto& voice : voices) places.push_back({voice->next, voice->gain});
    const auto mixed = [&](Mixer& mixer) {
      for (std::size_t i = 0; i < voices.size(); ++i)
        voices[i]->next = places[i].next, voices[i]->gain = places[i].gain;
      std::vector<std::int16_t> out(2 * samples);
      mixer.mix(out);
      return out;
    };
    recording.music.hear(mixed(music));
    recording.effects.hear(mixed(effects));
    const std::vector<std::int16_t> all = mixed(whole);
    recording.whole.hear(all);
    recording.atFullScale += int(std::ranges::count_if(all, [](int sample) { return std::abs(sample) >= 32767; }));
    std::erase_if(voices, [](const auto& voice) {
      return voice->stopped ? voice->gain == 0 : !voice->loop && voice->next >= voice->sound->samples.size();
    });
  }
  Recording end() {
    recording.seconds = heard - begun;
    return std::move(recording);
  }

 private:
  void begin(const std::shared_ptr<Voice>& voice) override {
    if (!voice->sound->decoded) {
      const auto unheard = std::make_shared<Voice>();
      unheard->sound = voice->sound;
      unheard->stopped = true;
      SoundDevice::begin(unheard);
      voice->sound->decoded.wait(false);
    }
    if (!whole.add(voice)) return;
    (isMusic(*voice) ? music : effects).add(voice);
    voices.push_back(voice);
    if (!isMusic(*voice)) ++recording.starts[nameOf(*voice)];
  }

  Mixer whole, music, effects;
  std::vector<std::shared_ptr<Voice>> voices;
  Recording recording;
  double begun = 0, heard = 0;
};

Tape::Recording record(Tape& tape, App& app, float seconds, const std::function<bool()>& isOver) {
  tape.begin();
  app.runUntil(
      [&] {
        tape.hear();
        return isOver();
      },
      seconds);
  return tape.end();
}

void tell(const std::string& scene, const Tape::Recording& heard) {
  if (!std::getenv("DIARY")) return;
  std::fprintf(stderr, "%s: %.0f s, %.1f dB; music %.1f, effects %.1f", scene.c_str(), heard.seconds,
               heard.whole.whole(), heard.music.whole(), heard.effects.whole());
  std::vector<std::pair<int, std::string>> counts;
  for (const auto& [name, count] : heard.starts) counts.emplace_back(count, name);
  std::ranges::sort(counts, std::greater());
  if (counts.size() > 25) counts.resize(25);
  for (const auto& [count, name] : counts) std::fprintf(stderr, "\n  %5d %s", count, name.c_str());
  std::fprintf(stderr, "\n");
}

void measureBattle(const std::string& name, const Tape::Recording& heard, double lobby) {
  tell(name, heard);
  const auto figure = [&](const char* what, double value, const char* unit, const char* goal) {
    bench::figure(("sound." + name + "_" + what).c_str(), value, unit, goal);
  };
  figure("effects_over_music", heard.effectsOverMusic(), "dB", "2..6");  // 2.3 where few fight, as in stage 1
  figure("over_lobby", std::abs(heard.whole.whole() - lobby), "dB", "<=4");
  figure("at_full_scale", heard.atFullScale, "samples", "<=0");
}

// Records a battle in which no unit falls.
Tape::Recording crowd(Tape& tape) {
  const bench::EndlessBattle battle(20);
  return record(tape, *battle.app, 100, [] { return false; });
}

Tape::Recording stage(Tape& tape, const bench::BattleDriver& game) {
  GameMaster::Instance()->SelectedStageID = 1;
  GameMaster::Instance()->SceneToWorld(true);
  game.awaitBattle();
  return record(tape, game.app(), 100, bench::showsResult);
}

Tape::Recording duel(Tape& tape, const bench::BattleDriver& game) {
  LineupManager& lineups = *LineupManager::Instance();
  std::vector<HeroInfo> rivals;
  for (const int id : {3, 4, 6, 7, 8})
    rivals.push_back({.id = id, .r = 30, .t = 15, .i = StageUnitScript::GET(id)->default_item});
  lineups.SetEnemyLineup(LineupManager::ENEMY::LEAGUE, "Ada", rivals, 1, "0,0,0");
  GameMaster::Instance()->Seed = "1";
  GameMaster::Instance()->LoadScene(GameMaster::LEAGUE);
  game.awaitBattle();
  return record(tape, game.app(), 100, bench::showsResult);
}

Tape::Recording raid(Tape& tape, bench::BattleDriver& game) {
  SummonInit::Request(1, [](const SummonInit&) { GameMaster::Instance()->SceneToSummon(true); });
  game.awaitBattle();
  return record(tape, game.app(), 100, bench::showsResult);
}

Tape::Recording lobby(Tape& tape, const bench::BattleDriver& game) {
  GameMaster::Instance()->SceneToUIFlow();
  game.awaitBattle();
  return record(tape, game.app(), 110, [] { return false; });
}

}  // namespace

int main() {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  const Path folder = std::filesystem::temp_directory_path() / "bench-sound";
  std::filesystem::remove_all(folder);
  folders().data = folder;
  Tape tape;
  const Tape::Recording ofCrowd = crowd(tape);
  {
    bench::BattleDriver game(RunMode::Headless, folder);
    game.logInWithNewAccount(bench::drawnParty(30, 15) + prepared::stagesCompleted(10));
    const Tape::Recording ofLobby = lobby(tape, game);
    const double level = ofLobby.whole.whole();
    tell("lobby", ofLobby);
    bench::figure("sound.lobby", level, "dB", "-20..-14");
    measureBattle("crowd", ofCrowd, level);
    measureBattle("stage", stage(tape, game), level);
    measureBattle("duel", duel(tape, game), level);
    measureBattle("raid", raid(tape, game), level);
  }
  std::filesystem::remove_all(folder);
}
