#pragma once
#include "ui/boosters/boosters_menu_screen.h"

// The clip that explains each kind.
struct BoosterTutorialsConfig {
  struct BoosterTutorial {
    BoosterType BoosterType{};
    Asset<Template> TutorialAnimationTemplate;
    REFLECT(BoosterTutorial, BoosterType, TutorialAnimationTemplate)
  };
  std::vector<BoosterTutorial> BoosterTutorials;
  REFLECT(BoosterTutorialsConfig, BoosterTutorials)
};

// Leads the player through each newly unlocked booster: take it, arm it, see what it does. Stands beside the
// boosters menu's screen, of which it covers all but the booster in question.
class BoostersMenuTutorial : public Component {
 public:
  REFLECT(BoostersMenuTutorial, _boosterTutorialsConfig, _pointer, _continueButton, _continueHint, _tutorialContainer)
  void OnStart() override;

 private:
  bool TryStart();
  void Lift(BoosterPanel& panel);
  void BoosterStateChanged(BoosterType type, BoosterState state);
  void Explain();
  void EndStep();

  Asset<BoosterTutorialsConfig> _boosterTutorialsConfig;
  Ref<Node> _pointer, _continueHint, _tutorialContainer;
  Ref<Button> _continueButton;  // over all the rest of the menu

  Ref<BoosterPanel> panel_;  // the one that is taught; none: nothing is
  Ref<Node> animation_;
};
