#pragma once
#include "core/prefs/custom_prefs.h"
#include "engine/scene/template.h"
#include "engine/time/clock.h"
#include "gameplay/flight/collidables/obstacle_general.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/flight/road/obstacle_manager.h"

// What tests and scripts/throws share to play the real game.

// For a player who has seen every lesson: none stops the game.
inline void FinishLessons() {
  for (const char* lesson :
       {"is_hit_tutorial_finished", "is_duvivu_bison_ability_tutorial_finished", "is_amazing_hit_tutorial_finished",
        "is_upgrade_tutorial_finished", "is_elk_tutorial_finished", "is_mushroom_tutorial_finished",
        "is_swimming_killer_whale_tutorial_finished", "is_ice_hill_tutorial_finished",
        "is_ice_archer_tutorial_finished", "is_walrus_and_seal_tutorial_finished"})
    CustomPrefs::SetBool(lesson, true);
  CustomPrefs::SetBool("is_history_available", false);
}

// One obstacle on an empty road, and the penguin, ready for its kick, on the way to it.
class Meeting {
 public:
  static constexpr Vec2 kPlace{-3000, 0};
  Meeting(World& world, FlyingCharacter& penguin, const std::string& name, Vec2 from, Vec2 velocity)
      : world_(world),
        penguin_(penguin),
        obstacle(world.Instantiate(*Asset<Template>("templates/road/" + name + ".json")).Get<ObstacleGeneral>()) {
    obstacle->Init(kPlace, 0);
    penguin.GetNode().SetWorldPosition(kPlace + from);
    isKicked = penguin.TryKick(velocity);
  }
  void Step() {
    ObstacleManager::Instance()->ResetGeneration();  // nothing else on the road
    world_.Step();
    if (obstacle)
      obstacle->UpdateObstacle({.deltaTime = Clock::Main().Step(),
                                .leftEdge = -1e6f,
                                .flyerPosition = penguin_.GetNode().WorldPosition(),
                                .flyerVelocity = penguin_.FlyingVelocity()});
  }

 private:
  World& world_;
  FlyingCharacter& penguin_;

 public:
  Ref<ObstacleGeneral> obstacle;
  bool isKicked = false;
};
