#pragma once
#include "core/singletons/singleton_component.h"
#include "core/types/level_types.h"
#include "engine/animation/curve.h"
#include "engine/math/color.h"
#include "engine/math/rect.h"
#include "engine/render/sprite_renderer.h"
#include "gameplay/flight/flyer/flying_character_types.h"
#include "gameplay/level/camera/custom_camera.h"
#include "gameplay/level/camera/scenery_views.h"

class Background;
class FlyingCharacter;
class ParticleSystemHandler;

// How the camera holds the penguin. Positions are shares of the window, zooms are times Screen::Ratio().
struct CameraControllerSettings {
  float flyingCharacterRelativeLeftPosition = 0.4f, flyingCharacterRelativeRightPosition = 1;
  float flyingCharacterRelativeBottomPosition = 0, flyingCharacterRelativeTopPosition = 1;
  float maxCameraYUpOffsetPerSecond = 3600;  // really per step: it only tames jumps
  float maxZoomUpPerSecond = 0.5f, maxZoomDownPerSecond = 0.5f;
  float minZoomValue = 0.5f;
  float delayBeforeZoomDown = 1;  // after the last step that zoomed out
  Curve flyingZoomCurve = Curve::Line(0, 0, 1, 1);
  float flyingMinCharacterXVelocity = 0, flyingMaxCharacterXVelocity = 8000;
  float flyingMinCharacterVelocityZoom = 1, flyingMaxCharacterVelocityZoom = 0.6f;
  REFLECT(CameraControllerSettings, flyingCharacterRelativeLeftPosition, flyingCharacterRelativeRightPosition,
          flyingCharacterRelativeBottomPosition, flyingCharacterRelativeTopPosition, maxCameraYUpOffsetPerSecond,
          maxZoomUpPerSecond, maxZoomDownPerSecond, minZoomValue, delayBeforeZoomDown, flyingZoomCurve,
          flyingMinCharacterXVelocity, flyingMaxCharacterXVelocity, flyingMinCharacterVelocityZoom,
          flyingMaxCharacterVelocityZoom)
};

// While the camera also follows the penguin upwards.
struct FollowCameraSettings {
  float maxCameraYUpOffsetPerSecond = 3600, maxZoomUpPerSecond = 1, maxZoomDownPerSecond = 0.05f;
  float minZoomValue = 0.2f, maxZoomForFollow = 0.2f, minZoomForUnfollow = 0.6f;
  REFLECT(FollowCameraSettings, maxCameraYUpOffsetPerSecond, maxZoomUpPerSecond, maxZoomDownPerSecond, minZoomValue,
          maxZoomForFollow, minZoomForUnfollow)
};

// The game scene's one camera. Its node is the view's lower left corner. It keeps the penguin in a frame of
// the window, zooms with height and speed, shakes, and blends the sky into space.
class CameraController : public SingletonComponent<CameraController> {
 public:
  REFLECT(CameraController, mainCustomCamera, groundHeight, defaultZoomMultiplier, rizadoZivevCameraControllerSettings,
          cosmosLaunchCameraControllerSettings, followCameraSettings, swimmingOffset, deadCharacterRelativeXPosition,
          deadCharacterOffsetDuration, deadCharacterOffsetCurve, restingHeightDuration, reviveOffsetDuration,
          reviveZoomMultiplier, revivePositionOffset, reviveOffsetCurve, snowFullEffectParentTransform,
          backgroundChangeEffectName, starsEffectParentTransform, starsEffectName, milkyWayEffectName, milkyWaySpeed,
          milkyWayRange, fadeSpriteRenderer, fadeColor, fadeAlpha, gust,
          (IsCameraFollowCharacter, .remote = "IsCameraFollowCharacter"))

  static inline Event<Vec2> ResolutionChanged;  // the camera has adapted to the window's new size

  // Once a step. The result is the camera's way, by which everything with parallax moves.
  Vec2 UpdateCameraController(float deltaTime, Vec2 flyingCharacterPosition, Vec2 flyingCharacterVelocity);
  // Constraints: bit 1 keeps x still, bit 2 keeps y still.
  void ApplyShakeWithDuration(float shakeDuration, float shakeRadius, int shakeConstraints);
  void ChangeFade(bool isWhite, bool isFadeIn, float duration, const Component& sender);  // ends with the last sender
  void EnableSwimming(bool isEnabled);
  void ResetCameraSettings();
  // While a lesson holds the game: the view slides over to what it is about, wider in a narrow window, and back
  // with `LookBack`.
  bool CanLookAt(Vec2 place) const;  // and still see the penguin
  void LookAt(Vec2 place);
  void LookBack();

  static Vec2 ScreenToWorldPoint(Vec2 position);
  static Vec2 WorldToScreenPoint(Vec2 position);
  static Vec2 MaxCameraZoomFlyingSize();  // the most of the world that may come into view
  Vec2 ScreenSizeInWorld() const;
  Rect View() const;
  float ZoomFactor() const;
  float RestingCentre(float flyerX) const;  // of the view after the throw, across
  float RestingWidth() const;
  float RestingTop() const;  // of the view on the ground; who is above it flies high
  const Camera& MainCamera() const;
  float GradientFactor() const { return gradientFactor_; }  // 0: the location's sky, 1: space
  Node* SnowFullEffectParentTransform() const { return snowFullEffectParentTransform.Get(); }
  bool IsFinishZoomingAvailable() const { return isFinishZoomingAvailable_; }
  bool IsFlyingZoomingAvailable = true;  // off while a tutorial freezes the game

  void Construct(Services& services) override;
  void OnEnable() override;
  void OnStart() override;

 protected:
  void RegisterInstance() override;

 private:
  static constexpr float MaxCameraZoomChangePerFrame = 0.001f, RizadoZivevMaxCameraZoomChangePerFrame = 0.002f;
  static constexpr float ChangeMaxCameraZoomSpeedPerFrameTime = 1;
  static constexpr float HalfAnimal = 250, WidestLook = 3200, LookDuration = 0.25f;
  static constexpr int FlashSteps = 2;  // of an ideal kick
  static constexpr float GradientFactorToShowStars = 0.2f, GradientFactorToHideStars = 0.8f;

  struct Easing {  // from a value to another one
    Vec2 start, difference;
    float time = 0, duration = 0;
    const Curve* curve = nullptr;
    bool IsRunning() const { return time < duration; }
    Vec2 Advance(float deltaTime);
  };
  bool IsFollowActive() const;
  const CameraControllerSettings& Current() const { return *current_; }
  float DefaultZoom() const;
  void Initialize();
  void UpdateFollowLimits();
  void UpdateZoom(float deltaTime, Vec2 position, Vec2 velocity);
  float WayToFlightFrame() const;
  Vec2 Follow(float deltaTime, Vec2 position);
  void UpdateSky(Vec2 position, Vec2 way);
  void ClearStars();
  void UpdateShake(float deltaTime);
  void UpdateFade();
  float WidthToSee(Vec2 place) const;  // together with the penguin
  void ChangeAdditionalOffset(Vec2 target, float duration, const Curve* curve);
  struct Frame {
    float zoom, offset;
  };
  Frame Resting() const;
  void FrameResting();
  void Level_OnLevelStateChanged(LevelState state, Vec2 position);
  void FlyingCharacter_OnStateChanged(FlyingCharacter& character, FlyingCharacterState state);
  void CustomCamera_OnResolutionChanged(Vec2 resolution);

  Ref<CustomCamera> mainCustomCamera;
  float groundHeight = 200;  // of the road above the window's lower edge, in the design
  float defaultZoomMultiplier = 1;
  CameraControllerSettings rizadoZivevCameraControllerSettings, cosmosLaunchCameraControllerSettings;
  FollowCameraSettings followCameraSettings;
  float swimmingOffset = 200;
  float deadCharacterRelativeXPosition = 0.5f, deadCharacterOffsetDuration = 1;
  Curve deadCharacterOffsetCurve = Curve::FromText("sineInOut");
  float restingHeightDuration = 0.4f;  // until the road is back in its place, where the boards stand
  float reviveOffsetDuration = 0.5f, reviveZoomMultiplier = 1.3f;
  Vec2 revivePositionOffset;
  Curve reviveOffsetCurve = Curve::FromText("sineInOut");
  Ref<Node> snowFullEffectParentTransform;  // stays at the height of the road
  std::string backgroundChangeEffectName;
  Ref<Node> starsEffectParentTransform;
  std::string starsEffectName, milkyWayEffectName;
  float milkyWaySpeed = 0.02f, milkyWayRange = 1000;  // its share of the camera's way, and how far it drifts
  Ref<SpriteRenderer> fadeSpriteRenderer;
  Color fadeColor{0.1f, 0.14f, 0.31f, 1};
  float fadeAlpha = 0.5f;
  Ref<Gust> gust;
  bool IsCameraFollowCharacter = false;

  const CameraControllerSettings* current_ = nullptr;
  float defaultY_ = 0, lowerY_ = 0, upperY_ = 0;
  Vec2 additionalOffset_, appliedOffset_;
  std::optional<Vec2> lookedAt_;  // by a lesson
  Easing offsetEasing_, finishZoom_, restingHeight_;
  bool isFinishZoomingAvailable_ = false;
  float maxZoomChangePerFrame_ = MaxCameraZoomChangePerFrame;
  float zoomDownDelay_ = 0;
  float shakeTime_ = 0, shakeDuration_ = 0, shakeRadius_ = 0;
  int shakeConstraints_ = 0;
  bool isSwimming_ = false, isFlightStarted_ = false;
  LevelState levelState_ = LevelState::None;
  FlyingCharacterState flyerState_ = FlyingCharacterState::None;
  Vec2 flyerPosition_;
  float gradientFactor_ = 0;
  Ref<ParticleSystemHandler> stars_, milkyWay_;
  bool areStarsShown_ = false;
  std::vector<ObjectId> fadeSenders_;
  int flashSteps_ = 0;
  float fadeProgress_ = 0, fadeDuration_ = 1;
  Color fadeTarget_;
};
