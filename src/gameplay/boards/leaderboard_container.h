#pragma once
#include "core/assets/sprites_container.h"
#include "engine/scene/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"

class IForcedAuthenticationService;
class LeaderboardApiClient;
struct LeaderboardInfo;

// One row: place, flag, name and distance.
class LeaderboardPlayerCell : public Component {
 public:
  REFLECT(LeaderboardPlayerCell, countryIcon, rankText, nameText, scoreText)
  void SetRank(int rank);
  void SetName(const std::string& name);
  void SetCountryIcon(const Asset<Texture>& flag);
  void SetScore(int score);

 private:
  Ref<Image> countryIcon;
  Ref<Label> rankText, nameText, scoreText;
};

// The part of the world ranking around the player. To get there it reports his best distance.
class LeaderboardContainer : public Component {
 public:
  static inline Event<> OnScrollFinish;  // the list is shown, or there is none
  // The window that was shown last: the player's place, how many were asked for around him, and came.
  static inline int GUIPlayerPosition = 0, GUIBeforePlayerPositions = 0, GUIAfterPlayerPositions = 0,
                    GUIReturnedBeforePlayerPositions = 0, GUIReturnedAfterPlayerPositions = 0;
  REFLECT(LeaderboardContainer, _canvasGroup, leaderboardScrollView, container, playerCellTemplate, userCellTemplate,
          rowDistance, flagsSpriteContainer)

  void Construct(Services& services) override;
  Task<bool> TryCreateLeaderboardView();  // whether there is a list now

 private:
  static constexpr float RenderersShowingDelay = 0.1f;
  Task<const char*> TryCreateLeaderboard(float score);  // how it went, as analytics calls it
  Task<> CreateGlobalLeaderboard(std::string userId, int fromPosition, std::vector<LeaderboardInfo> infoList);
  Asset<Texture> Flag(const std::string& countryCode) const;

  Ref<CanvasGroup> _canvasGroup;
  Ref<ScrollView> leaderboardScrollView;
  Ref<UiRect> container;
  Asset<Template> playerCellTemplate, userCellTemplate;
  float rowDistance = 92;
  SpritesContainer flagsSpriteContainer;  // by country
  IForcedAuthenticationService* authenticationService_ = nullptr;
  LeaderboardApiClient* client_ = nullptr;
};
