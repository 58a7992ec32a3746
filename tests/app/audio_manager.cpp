/*
 * Checks how AudioManager combines the volume requests of several open windows, each identified by
 * its component, and that blocking mutes what is playing and refuses new sounds.
 */
#include "core/audio/audio_manager.h"

#include "engine/scene/services.h"
#include "engine/ui/ui_rect.h"

TEST(AudioManager, StepsBackBehindPopupsAndIsSilentWhileBlocked) {
  Services services;
  World world(services);
  const auto audio = AudioManager::Instance();
  const auto volumes = [] {
    return std::vector{Mixer::Volume(MixerGroup::Music), Mixer::Volume(MixerGroup::Effects),
                       Mixer::Volume(MixerGroup::Ui)};
  };
  // Two separate owners, so that returning one request can be told apart from returning the other.
  const Component &stall = world.Root().Add<UiRect>(), &popup = world.Root().AddChild("popup").Add<UiRect>();
  audio->LowerBackgroundSoundsVolume(popup);
  EXPECT_EQ(volumes(), (std::vector<float>{-14, -40, 0}));
  audio->LowerBackgroundMusicVolumeAndMuteSounds(stall);
  EXPECT_EQ(volumes(), (std::vector<float>{-14, -100, 0}));
  // Volume shows the target at once, while Gain follows over the steps: still 1 here, and 0 after
  // forty of them.
  EXPECT_EQ(Mixer::Gain(MixerGroup::Effects), 1) << "it takes a moment";
  for (int step = 0; step < 40; ++step) world.Step();
  EXPECT_EQ(Mixer::Gain(MixerGroup::Effects), 0);
  audio->RestoreBackgroundVolume(popup);
  EXPECT_EQ(volumes(), (std::vector<float>{-14, -100, 0})) << "the stall is still open";
  audio->RestoreBackgroundVolume(stall);
  EXPECT_EQ(volumes(), (std::vector<float>{0, 0, 0}));

  audio->PlayAudioWithKey("main_menu_theme");
  audio->Block();
  audio->PlayAudioWithKey("popup_show");
  EXPECT_FALSE(audio->IsPlaying("popup_show"));
  const auto isMuted = [&] {
    return std::ranges::all_of(audio->GetNode().GetAllInChildren<AudioSource>(), &AudioSource::muted);
  };
  // A sound begun before the block keeps playing, only muted, so it is heard again after Unblock.
  EXPECT_TRUE(audio->IsPlaying("main_menu_theme") && isMuted());
  audio->Unblock();
  EXPECT_FALSE(isMuted());
  audio->PlayAudioWithKey("popup_show");
  EXPECT_TRUE(audio->IsPlaying("popup_show"));
}
