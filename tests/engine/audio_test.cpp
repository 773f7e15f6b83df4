#include <SDL2/SDL.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

#include "engine/app/app.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/sound_device.h"
#include "engine/audio/sound_file.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

template <class T>
std::string littleEndian(T number) {
  return {reinterpret_cast<const char*>(&number), sizeof(number)};
}

// Returns an Ogg page with its correct checksum.
std::string sealed(std::string oggPage) {
  constexpr std::size_t checksumAt = 22;
  oggPage.replace(checksumAt, 4, 4, '\0');
  std::uint32_t checksum = 0;
  for (const char byte : oggPage) {
    checksum ^= std::uint32_t(std::uint8_t(byte)) << 24;
    for (int bit = 0; bit < 8; ++bit) checksum = checksum << 1 ^ (checksum >> 31 ? 0x04C11DB7 : 0);
  }
  return oggPage.replace(checksumAt, 4, littleEndian(checksum));
}

// Returns a file that claims another sample rate than it was made at.
std::string oggAt(std::uint32_t rate, std::string file) {
  constexpr std::size_t countAt = 26, rateAt = 40;
  file.replace(rateAt, 4, littleEndian(rate));
  const std::size_t parts = std::uint8_t(file[countAt]);
  std::size_t size = countAt + 1 + parts;
  for (std::size_t i = 0; i < parts; ++i) size += std::uint8_t(file[countAt + 1 + i]);
  return sealed(file.substr(0, size)) + file.substr(size);
}

std::string music() { return *readFile(folders().content / "packages/music/BackGroundSound/BGM_Chain.ogg"); }

std::unique_ptr<SoundClip> clipOf(float seconds) {
  auto clip = std::make_unique<SoundClip>();
  clip->length = seconds;
  clip->sound = std::make_shared<Sound>();
  return clip;
}

struct LogLines {
  std::vector<std::string> lines;
  const int id = addLogListener([this](auto text, auto, auto) { lines.emplace_back(text); });
  LogLines() { setLogOutput(false); }
  ~LogLines() {
    removeLogListener(id);
    setLogOutput(true);
  }
};

struct AudioTest : testing::Test {
  App app;
  const std::unique_ptr<SoundClip> halfSecond = clipOf(0.5f), second = clipOf(1);
  const Ref<AudioSource> source = create("speaker")->add<AudioSource>();
};

// Chooses SDL's audio driver, whatever the environment says.
void useDriver(const char* name) { SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, name, SDL_HINT_OVERRIDE); }

std::shared_ptr<Voice> voiceOf(std::vector<std::int16_t> samples, bool loop = false) {
  const auto sound = std::make_shared<Sound>();
  sound->samples = std::move(samples);
  sound->decoded = true;
  const auto voice = std::make_shared<Voice>();
  voice->sound = sound;
  voice->loop = loop;
  return voice;
}

std::vector<std::int16_t> mixed(Mixer& mixer, int samples) {
  std::vector<std::int16_t> out(std::size_t(samples) * 2);
  mixer.mix(out);
  return out;
}

int largestStep(const std::vector<std::int16_t>& samples) {
  int largest = 0;
  for (std::size_t i = 2; i < samples.size(); ++i) largest = std::max(largest, std::abs(samples[i] - samples[i - 2]));
  return largest;
}

}  // namespace

TEST_F(AudioTest, SourcesPlayByTheClock) {
  source->setClip(halfSecond.get());
  EXPECT_FALSE(source->isPlaying());
  source->play();
  setTimeScale(0);
  app.frames(14);
  EXPECT_TRUE(source->isPlaying());
  app.frames(2);
  EXPECT_FALSE(source->isPlaying());

  source->play();
  app.frames(10);
  source->setClip(second.get());
  source->play();  // in place of the first
  app.frames(28);
  EXPECT_TRUE(source->isPlaying());
  source->stop();
  EXPECT_FALSE(source->isPlaying());
}

TEST_F(AudioTest, LoopsEndWithTheirRound) {
  source->setClip(halfSecond.get());
  source->play();
  app.frames(10);
  source->setLoop(true);
  app.frames(25);  // 5 frames into the third round
  EXPECT_TRUE(source->isPlaying());
  source->setLoop(false);
  app.frames(9);
  EXPECT_TRUE(source->isPlaying());
  app.frames(2);
  EXPECT_FALSE(source->isPlaying());
  source->setLoop(true);
  EXPECT_FALSE(source->isPlaying()) << "what has ended stays so";
}

TEST_F(AudioTest, SourcesPlayOnlyWhileActive) {
  source->play();
  EXPECT_FALSE(source->isPlaying()) << "there is no clip";
  source->setClip(second.get());
  source->setEnabled(false);
  source->play();
  EXPECT_FALSE(source->isPlaying());
  source->setEnabled(true);
  source->play();
  source->object().setActive(false);
  source->object().setActive(true);
  EXPECT_FALSE(source->isPlaying());

  source->playOnCreation = true;
  const Ref<AudioSource> twin = copy(source->object())->get<AudioSource>();
  app.frame();
  EXPECT_TRUE(twin->isPlaying());
}

TEST_F(AudioTest, PlayOnceDestroysItsSource) {
  const Ref<AudioSource> played = playOnce(halfSecond.get(), {1, 2, 3});
  EXPECT_TRUE(played->isPlaying());
  EXPECT_EQ(played->object().position(), Vec3(1, 2, 3));
  app.runFor(0.6f);
  EXPECT_FALSE(played);
  EXPECT_FALSE(playOnce({}, {}));
}

TEST(SoundClip, RefusesDamagedFiles) {
  LogLines log;
  const std::string cases[] = {"", "OggS", "a picture, perhaps", music().substr(0, 100)};
  for (const std::string& file : cases) EXPECT_FALSE(SoundClip::read(file, "noise")) << file;
  EXPECT_EQ(log.lines.size(), std::size(cases));
}

TEST(SoundClip, SampleRateIsConverted) {
  const std::string quicker = oggAt(samplesPerSecond * 3 / 2, music());
  const float length = SoundClip::read(music(), "music")->length;
  EXPECT_NEAR(SoundClip::read(quicker, "quicker")->length, length * 2 / 3, 1e-3);
  const std::vector<std::int16_t> samples = readSound(music()), fewer = readSound(quicker);
  EXPECT_NEAR(double(samples.size()), double(length) * 2 * samplesPerSecond, 2);
  EXPECT_NEAR(double(fewer.size()) / double(samples.size()), 2. / 3, 1e-3);
}

TEST(Mixer, VolumeChangesDontClick) {
  Mixer mixer;
  const auto voice = voiceOf(std::vector<std::int16_t>(3000, 20000), true);
  mixer.add(voice);
  std::vector<std::int16_t> heard = mixed(mixer, 2000);  // longer than a round
  EXPECT_EQ(heard.back(), 20000);
  const auto then = [&](int samples) {
    const std::vector<std::int16_t> more = mixed(mixer, samples);
    heard.insert(heard.end(), more.begin(), more.end());
    return heard.back();
  };
  voice->volume = 0.25f;
  EXPECT_EQ(then(500), 5000);
  mixer.volume = 0.5f;
  EXPECT_EQ(then(500), 2500);
  voice->stopped = true;
  EXPECT_EQ(then(500), 0);
  EXPECT_LT(largestStep(heard), 200);
}

TEST(Mixer, VoiceLimitStopsOldestSound) {
  Mixer mixer;
  const auto music = voiceOf({500, 500}, true);
  mixer.add(music);
  std::vector<std::shared_ptr<Voice>> knocks;
  for (int i = 0; i < 40; ++i) mixer.add(knocks.emplace_back(voiceOf(std::vector<std::int16_t>(4000, 2000))));
  EXPECT_FALSE(music->stopped);
  EXPECT_TRUE(knocks[8]->stopped);
  EXPECT_FALSE(knocks[9]->stopped);
  EXPECT_GT(mixed(mixer, 1000).back(), 32700) << "as loud as can be";
  EXPECT_EQ(mixed(mixer, 2000).back(), 500) << "the knocks have ended";
}

TEST(Mixer, LimiterKeepsLouderSoundsLouder) {
  int last = 0;
  for (const int loudness : {-10000, 10000, 12000, 16000, 20000}) {
    Mixer mixer;
    for (int i = 0; i < 2; ++i) mixer.add(voiceOf(std::vector<std::int16_t>(1000, std::int16_t(loudness))));
    const int heard = mixed(mixer, 400).back();
    if (std::abs(loudness) <= 10000) EXPECT_EQ(heard, 2 * loudness);
    EXPECT_GT(heard, loudness < 0 ? -32768 : last);
    last = heard;
  }
}

TEST(Mixer, SimultaneousEqualSoundsPlayOnce) {
  Mixer mixer;
  const auto knock = voiceOf(std::vector<std::int16_t>(8000, 1000));
  const auto again = [&] {
    const auto voice = std::make_shared<Voice>();
    voice->sound = knock->sound;
    mixer.add(voice);
    return voice;
  };
  knock->volume = 0;
  mixer.add(knock);
  const auto heard = again();
  again();
  EXPECT_EQ(mixed(mixer, 1000).back(), 1000) << "a mute one doesn't count";
  heard->stopped = true;
  again();
  EXPECT_EQ(mixed(mixer, 1000).back(), 1000) << "nor does one that was stopped";
  again();
  EXPECT_EQ(mixed(mixer, 500).back(), 1000);
  again();
  EXPECT_EQ(mixed(mixer, 500).back(), 2000) << "50 ms later";
}

TEST_F(AudioTest, SoundDeviceMayAppearLater) {
  useDriver("no such thing");
  LogLines log;
  {
    SoundDevice device;
    const std::unique_ptr<SoundClip> clip = SoundClip::read(music(), "music");
    source->setClip(clip.get());
    source->setLoop(true);
    source->play();
    source->play();
    clip->sound->decoded.wait(false);
    EXPECT_FALSE(SDL_WasInit(SDL_INIT_AUDIO));

    useDriver("dummy");
    app.runFor(6);
    const std::unique_ptr<SoundClip> next = SoundClip::read(music(), "next");
    playOnce(next.get(), {});
    next->sound->decoded.wait(false);
    EXPECT_TRUE(SDL_WasInit(SDL_INIT_AUDIO));
  }
  EXPECT_TRUE(source->isPlaying());
  forwardThreadLogLines();
  EXPECT_THAT(log.lines, testing::ElementsAre(testing::HasSubstr("silent")));
}

TEST(Mixer, OnlyLoopsWaitForDevice) {
  Mixer mixer;
  const auto stopped = voiceOf({1000, 1000}, true);
  stopped->stopped = true;
  for (const auto& voice : {stopped, voiceOf({500, 500}, true), voiceOf(std::vector<std::int16_t>(4000, 2000))})
    mixer.add(voice);
  mixer.keepLoops();
  EXPECT_EQ(mixed(mixer, 500).back(), 500);
}

TEST(SoundDevice, DecodesAhead) {
  useDriver("dummy");
  SoundDevice device;
  const std::unique_ptr<SoundClip> clip = SoundClip::read(music(), "music");
  decodeAhead(clip.get());
  clip->sound->decoded.wait(false);
  EXPECT_FALSE(clip->sound->samples.empty());
}

// Everything that the game ships can be heard, and isn't too loud.
TEST(Content, Sounds) {
  useDriver("dummy");
  SoundDevice device;
  int sounds = 0;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folders().content)) {
    const Path& path = file.path();
    if (path.extension() != ".ogg") continue;
    SCOPED_TRACE(path);
    const std::unique_ptr<SoundClip> clip = SoundClip::read(*readFile(path), path.stem());
    ASSERT_TRUE(clip);
    EXPECT_LT(clip->length, 120);

    device.play(clip->sound, 1, false);
    clip->sound->decoded.wait(false);
    const std::vector<std::int16_t>& samples = clip->sound->samples;
    EXPECT_NEAR(double(samples.size()) / 2 / samplesPerSecond, clip->length, 1e-4) << "another rate?";
    int peak = 0;
    for (const int sample : samples) peak = std::max(peak, std::abs(sample));
    EXPECT_GT(peak, 1000) << "silent";
    EXPECT_LT(peak, 32700) << "clips";
    ++sounds;
  }
  EXPECT_GT(sounds, 0);
}
