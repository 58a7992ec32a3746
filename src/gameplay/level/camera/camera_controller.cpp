/*
 * Keeps the penguin in view through a flight, then settles on him when he rests.
 * UpdateCameraController is the step: limits, easings, zoom, following, sky, shake and fade, in an
 * order where later parts use the results of earlier ones. Level and flyer events switch the
 * settings, the height limits and who controls the zoom. An extra offset lies on top of the
 * followed position and is taken off and put back at every step, so lessons and resting views can
 * shift the picture without disturbing the following. Zooms are compared after scaling by the
 * screen's ratio.
 */
#include "gameplay/level/camera/camera_controller.h"

#include "core/effects/particle_system_manager.h"
#include "core/scheduling/scheduler.h"
#include "engine/math/random.h"
#include "engine/platform/input.h"
#include "engine/scene/services.h"
#include "engine/time/clock.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/batter/beating_character.h"
#include "gameplay/level/level.h"
#include "gameplay/level/locations/background_manager.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<CameraController>;

namespace {
// As upperY_ it lets the view rise as high as it likes.
constexpr float kUnlimited = std::numeric_limits<float>::max();

// The states in which a following camera may leave the ground.
bool IsFlyingState(FlyingCharacterState state) {
  using enum FlyingCharacterState;
  return state == Flying || state == AbilityFlying || state == Swimming || state == Rolling ||
         state == AbilityRizadoZivev;
}
// Where the value lies between the two ends, from 0 to 1: 15 between 10 and 20 gives 0.5, and 25
// gives 1. Equal ends would divide by zero and count as 0.
float Share(float value, float from, float to) {
  return from == to ? 0 : std::clamp((value - from) / (to - from), 0.0f, 1.0f);
}
}  // namespace

// Time may run past the end, as the share is held at 1. Without a curve the way is linear. The
// duration must be above zero, since it divides.
Vec2 CameraController::Easing::Advance(float deltaTime) {
  time += deltaTime;
  const float t = std::clamp(time / duration, 0.0f, 1.0f);
  return start + difference * (curve && !curve->IsEmpty() ? (*curve)(t) : t);
}

// ---- set-up ----

void CameraController::Construct(Services& services) {
  if (auto* remote = services.Find<RemoteConfigService>()) remote->Bind(*this);
}
void CameraController::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  // The ordinary flight settings hold until a space launch swaps them.
  current_ = &rizadoZivevCameraControllerSettings;
}

void CameraController::OnEnable() {
  Listen(mainCustomCamera->ResolutionChanged, &CameraController::CustomCamera_OnResolutionChanged);
  Listen(Level::OnLevelStateChanged, &CameraController::Level_OnLevelStateChanged);
  Listen(FlyingCharacter::OnFlyingCharacterStateChanged, &CameraController::FlyingCharacter_OnStateChanged);
  Listen(Level::OnShake, [this](float duration, float radius) { ApplyShakeWithDuration(duration, radius, 0); });
  // Until the next flight begins, a finish or a revive offer then finds no resting penguin to
  // frame.
  Listen(GameManager::OnGameRestart, [this] { isFlightStarted_ = false; });
  // The change is handed to the gust, which runs it in its own time, under cover of the effect.
  // High up, or without a gust, there is nothing to cover and it happens at once.
  Listen(BackgroundManager::OnSceneryChange, [this] {
    const auto change = [] { BackgroundManager::Instance()->ChangeScenery(); };
    const bool isHighUp = gradientFactor_ > GradientFactorToShowStars;  // nothing of the place is in sight
    if (!gust || isHighUp) return change();
    gust->Blow(change);
    if (!backgroundChangeEffectName.empty())
      ParticleSystemManager::Instance()->PlaySystemOnce(backgroundChangeEffectName, &mainCustomCamera->GetNode());
  });
  // An ideal kick whitens the screen for FlashSteps updates and swaps in another zoom limit for a
  // while, since the fast start calls for a different pace of zooming.
  Listen(BeatingCharacter::OnIdealKick, [this] {
    flashSteps_ = FlashSteps;
    maxZoomChangePerFrame_ = RizadoZivevMaxCameraZoomChangePerFrame;
    Scheduler::Instance().CallMethodWithDelay(
        this, [this] { maxZoomChangePerFrame_ = MaxCameraZoomChangePerFrame; }, ChangeMaxCameraZoomSpeedPerFrameTime);
  });
  Initialize();
}
void CameraController::OnStart() {
  if (fadeSpriteRenderer) fadeSpriteRenderer->SetEnabled(false);
}

float CameraController::DefaultZoom() const { return defaultZoomMultiplier * Screen::Ratio(); }

void CameraController::Initialize() {
  IsFlyingZoomingAvailable = true;
  mainCustomCamera->SetZoomFactor(DefaultZoom());
  // With equal lower and upper limits the view can't leave this height. A ground height of 100 and
  // a multiplier of 0.5 put it at -200.
  defaultY_ = lowerY_ = upperY_ = -groundHeight / defaultZoomMultiplier;
  GetNode().SetWorldPosition({GetNode().WorldPosition().x, defaultY_});
}

// Both offsets are cleared together with the position. If appliedOffset_ survived, the next Follow
// would subtract a shift that is no longer in the node's position.
void CameraController::ResetCameraSettings() {
  isFinishZoomingAvailable_ = false;
  mainCustomCamera->SetZoomFactor(DefaultZoom());
  additionalOffset_ = appliedOffset_ = {};
  offsetEasing_ = restingHeight_ = {};
  lookedAt_.reset();
  GetNode().SetWorldPosition({0, defaultY_});
  isSwimming_ = false;
  lowerY_ = upperY_ = defaultY_;
  current_ = &rizadoZivevCameraControllerSettings;
  gradientFactor_ = 0;
  areStarsShown_ = false;
  ClearStars();
}

void CameraController::CustomCamera_OnResolutionChanged(Vec2 resolution) {
  const auto [zoom, offset] = Resting();
  mainCustomCamera->SetZoomFactor(zoom);
  // Measured after the new zoom is set, so it is the penguin's place in the new picture.
  const float restingX = WorldToScreenPoint(flyerPosition_).x;
  if (isFlightStarted_ && (levelState_ == LevelState::Finish || levelState_ == LevelState::WaitingRevive)) {
    // Finds the world point that has to become the window's left edge. With a width of 1000, a
    // relative place of 0.3 and the penguin at 500, it is the point at 200; he then stands at 300.
    const float x = ScreenToWorldPoint({restingX - deadCharacterRelativeXPosition * resolution.x, 0}).x;
    GetNode().SetWorldPosition({x + offset, GetNode().WorldPosition().y});
    offsetEasing_ = {};  // it was on its way to the old window's place
    isFinishZoomingAvailable_ = false;
  }
  if (levelState_ == LevelState::Flying) {
    // The old offset goes first, because the shift in the next line is measured from the view
    // without it.
    ChangeAdditionalOffset({}, 0, nullptr);
    GetNode().SetWorldPosition({GetNode().WorldPosition().x - WayToFlightFrame(), GetNode().WorldPosition().y});
    // The width needed for a lesson depends on the window, so the look is worked out again.
    if (lookedAt_) LookAt(*lookedAt_);
  }
  // Raised last, so that listeners already find the new zoom and position.
  ResolutionChanged.Raise(resolution);
}

// ---- what others ask ----

Vec2 CameraController::ScreenToWorldPoint(Vec2 position) {
  return Instance()->mainCustomCamera->ScreenToWorldPoint(position);
}
Vec2 CameraController::WorldToScreenPoint(Vec2 position) {
  return Instance()->mainCustomCamera->WorldToScreenPoint(position);
}
// The smaller the zoom, the more is seen, so the lower of the two minimums gives the largest view
// a flight can reach.
Vec2 CameraController::MaxCameraZoomFlyingSize() {
  const auto& self = *Instance();
  const float flying = self.IsCameraFollowCharacter ? self.followCameraSettings.minZoomValue
                                                    : self.rizadoZivevCameraControllerSettings.minZoomValue;
  const float zoom = std::min(flying, self.cosmosLaunchCameraControllerSettings.minZoomValue);
  return self.mainCustomCamera->GetResolutionWithZoom(zoom * Screen::Ratio());
}
Vec2 CameraController::ScreenSizeInWorld() const { return mainCustomCamera->OrthographicResolution(); }
Rect CameraController::View() const { return {ScreenToWorldPoint({}), ScreenToWorldPoint(Screen::size)}; }
float CameraController::ZoomFactor() const { return mainCustomCamera->ZoomFactor(); }
// With the penguin at 0.3 of a view 1000 wide, the centre lies 0.2 * 1000 = 200 to his right.
float CameraController::RestingCentre(float flyerX) const {
  return flyerX + (0.5f - deadCharacterRelativeXPosition) * RestingWidth();
}
float CameraController::RestingWidth() const { return mainCustomCamera->GetResolutionWithZoom(DefaultZoom()).x; }
// The node sits at the view's lower edge, so the top is one full height above it.
float CameraController::RestingTop() const {
  return defaultY_ + mainCustomCamera->GetResolutionWithZoom(DefaultZoom()).y;
}
const Camera& CameraController::MainCamera() const { return *mainCustomCamera->Get<Camera>(); }

// ---- the step ----

Vec2 CameraController::UpdateCameraController(float deltaTime, Vec2 flyingCharacterPosition,
                                              Vec2 flyingCharacterVelocity) {
  flyerPosition_ = flyingCharacterPosition;
  if (shakeDuration_ > 0) mainCustomCamera->SetOffset({});  // else it would follow its own shaking
  UpdateFollowLimits();
  // A full dive or rise takes a fifth of a second at least: a swimming offset of 300 moves at up
  // to 1500 a second.
  const float floor = isSwimming_ ? defaultY_ - swimmingOffset : defaultY_, most = 5 * swimmingOffset * deltaTime;
  lowerY_ += std::clamp(floor - lowerY_, -most, most);  // the view dives and comes up, it doesn't jump
  // While the game is held the scaled step is zero, and easings would freeze with it; they go on
  // in real time instead.
  const bool isHeld = Clock::Main().BaseScale() == 0;
  const float easingStep = isHeld ? Clock::Main().UnscaledStep() : deltaTime;
  if (offsetEasing_.IsRunning()) additionalOffset_ = offsetEasing_.Advance(easingStep);
  UpdateZoom(easingStep, flyingCharacterPosition, flyingCharacterVelocity);
  // Comes after the zoom, because it converts between screen and world with the zoom just set.
  const Vec2 way = Follow(deltaTime, flyingCharacterPosition);
  UpdateSky(flyingCharacterPosition, way);
  // The snow's parent is put back to world height 0, or it would climb along with the view.
  if (snowFullEffectParentTransform) {
    const Vec2 snow = snowFullEffectParentTransform->WorldPosition();
    snowFullEffectParentTransform->SetWorldPosition({snow.x, 0});
  }
  // Shaking goes on last, over a view that is already placed; the steps above worked with its
  // offset taken off.
  UpdateShake(deltaTime);
  UpdateFade();
  return way;
}

bool CameraController::IsFollowActive() const { return IsCameraFollowCharacter && IsFlyingState(flyerState_); }

// Two thresholds keep the limit from flickering. The view is set free once it has zoomed out to
// maxZoomForFollow, and tied down again after zooming in past minZoomForUnfollow while it is near
// the ground. If both hold, the second test wins.
void CameraController::UpdateFollowLimits() {
  if (!IsCameraFollowCharacter) return;
  if (flyerState_ == FlyingCharacterState::SpaceLaunch) upperY_ = kUnlimited;
  if (!IsFlyingState(flyerState_)) return;
  // The zoom can come to rest exactly on a threshold, where rounding would otherwise decide.
  constexpr float kTolerance = 1e-4f;
  if (ZoomFactor() <= followCameraSettings.maxZoomForFollow * Screen::Ratio() + kTolerance) upperY_ = kUnlimited;
  const bool isDown = GetNode().WorldPosition().y <= defaultY_ + 1;  // else the ground would jump into view
  if (isDown && ZoomFactor() > followCameraSettings.minZoomForUnfollow * Screen::Ratio() - kTolerance)
    upperY_ = defaultY_;
}

void CameraController::UpdateZoom(float deltaTime, Vec2 position, Vec2 velocity) {
  const float zoom = ZoomFactor();
  // Outside a flight the zoom is left to the easing set by FrameResting or LookAt, and stands
  // still once that has run out.
  if (!IsFlyingZoomingAvailable) {
    if (!isFinishZoomingAvailable_) return;
    if (finishZoom_.IsRunning())
      mainCustomCamera->SetZoomFactor(finishZoom_.Advance(deltaTime).x);
    else
      isFinishZoomingAvailable_ = false;
    return;
  }
  const auto& settings = Current();
  const bool isFollowing = IsFollowActive();
  const float height = WorldToScreenPoint(position).y / Screen::size.y;
  // The change that would bring the penguin to his top line. At zoom 1, a top of 0.6 and a height
  // of 0.8 it is 0.6 / 0.8 - 1 = -0.25, so the view widens. At or below the lower edge the
  // division has no sense and the wish is 0.
  const float wish = height > 0 ? zoom * settings.flyingCharacterRelativeTopPosition / height - zoom : 0;
  const float up = isFollowing ? followCameraSettings.maxZoomUpPerSecond : settings.maxZoomUpPerSecond;
  const float down = isFollowing ? followCameraSettings.maxZoomDownPerSecond : settings.maxZoomDownPerSecond;
  const float most = (wish < 0 ? up : down) * deltaTime;
  const float smallest = (isFollowing ? followCameraSettings.minZoomValue : settings.minZoomValue) * Screen::Ratio();
  // std::clamp needs its bounds in order, and the settings don't promise which is smaller. The
  // braces matter: this overload returns copies, while minmax with two arguments would return
  // references to temporaries.
  const auto [low, high] = std::minmax({smallest, DefaultZoom()});
  const float byHeight = std::clamp(zoom + std::clamp(wish, -most, most), low, high);

  // A following camera counts climbing too; otherwise speed across is what widens the view.
  const float speed = isFollowing ? velocity.Length() : std::abs(velocity.x);
  const float t = Share(speed, settings.flyingMinCharacterXVelocity, settings.flyingMaxCharacterXVelocity);
  const float bySpeed =
      Screen::Ratio() * std::lerp(settings.flyingMinCharacterVelocityZoom, settings.flyingMaxCharacterVelocityZoom,
                                  settings.flyingZoomCurve(t));
  // Height and speed each propose a zoom and the lower one wins, so neither can push the penguin
  // out of sight.
  const float change = std::min(bySpeed, byHeight) - zoom;
  // Widening starts at once and winds up the delay again. Zooming back in waits until the delay
  // has run out, which keeps the view from pumping during short changes.
  if (change < 0) {
    zoomDownDelay_ = settings.delayBeforeZoomDown;
  } else if (zoomDownDelay_ > 0) {
    zoomDownDelay_ -= deltaTime;
    return;
  }
  // A following camera changes by at most 1 per second of game time; otherwise the limit is per
  // call, whatever the frame's length.
  const float limit = IsCameraFollowCharacter ? Clock::Main().Step() : maxZoomChangePerFrame_;
  if (std::abs(change) > 1e-6f) mainCustomCamera->SetZoomFactor(zoom + std::clamp(change, -limit, limit));
}

// From the penguin to where a flight frames him, across.
float CameraController::WayToFlightFrame() const {
  // Positive when the frame's left line lies to the right of the penguin. Subtracting it from the
  // node's position puts him on that line.
  return ScreenToWorldPoint({Current().flyingCharacterRelativeLeftPosition * Screen::size.x, 0}).x - flyerPosition_.x;
}

Vec2 CameraController::Follow(float deltaTime, Vec2 position) {
  const Vec2 before = GetNode().WorldPosition();
  // Last step's offset comes off first, so the framing is measured from the plain position and the
  // offset never adds up from step to step.
  GetNode().SetWorldPosition(before - appliedOffset_);
  const auto& frame = Current();
  const Vec2 low{frame.flyingCharacterRelativeLeftPosition * Screen::size.x,
                 frame.flyingCharacterRelativeBottomPosition * Screen::size.y};
  const Vec2 high{frame.flyingCharacterRelativeRightPosition * Screen::size.x,
                  frame.flyingCharacterRelativeTopPosition * Screen::size.y};
  const Vec2 onScreen = WorldToScreenPoint(position);
  // Before a flight the penguin is held at one fixed point. In flight he may move freely inside
  // the frame, and Nearest makes the view follow only when he leaves it: with a left line at 300
  // and him at 250, the aim is 300. At rest the aim is where he already is, so the way is zero and
  // the easings alone move the view.
  Vec2 aim{low.x, high.y};
  if (levelState_ == LevelState::Flying) aim = Rect{low, high}.Nearest(onScreen);
  if (levelState_ == LevelState::Finish || levelState_ == LevelState::WaitingRevive) aim = onScreen;
  const Vec2 way = position - ScreenToWorldPoint(aim);
  const Vec2 now = GetNode().WorldPosition();
  const float most = IsFollowActive() && position.y >= groundHeight ? followCameraSettings.maxCameraYUpOffsetPerSecond
                                                                    : frame.maxCameraYUpOffsetPerSecond;
  // After a flight the height is eased; otherwise it is held between the limits. The inner min
  // keeps the bounds in order while lowerY_ is still above an upper limit that has just dropped.
  const float y = restingHeight_.IsRunning()
                      ? restingHeight_.Advance(deltaTime).y - now.y
                      : std::clamp(std::clamp(now.y + way.y, std::min(lowerY_, upperY_), upperY_) - now.y, -most, most);
  GetNode().SetWorldPosition(now + Vec2{way.x, y} + additionalOffset_);
  appliedOffset_ = additionalOffset_;
  // The whole movement, the change of offset included, since the drifting sky and the caller need
  // what the eye sees.
  return GetNode().WorldPosition() - before;
}

void CameraController::UpdateSky(Vec2 position, Vec2 way) {
  const auto manager = BackgroundManager::InstanceIfExist();
  if (!manager || manager->ExistingBackgrounds().empty()) return;
  const Background& background = *manager->ExistingBackgrounds().back();
  // How far the view's lower edge is above the newest background's top. At 300 above and a
  // gradient offset of 600 the factor is 0.5, halfway between the two colours.
  const float above = ScreenToWorldPoint({}).y - background.BackgroundHeight();
  gradientFactor_ = above <= 0 ? 0 : std::clamp(above / manager->SpaceGradientOffset(), 0.0f, 1.0f);
  mainCustomCamera->SetBackgroundColor(
      Lerp(background.MainCameraBackgroundColor(), manager->SpaceBackgroundColor(), gradientFactor_));

  // Systems are created when stars are first needed and replayed after that.
  const auto show = [&](Ref<ParticleSystemHandler>& effect, const std::string& name) {
    if (!effect && !name.empty() && starsEffectParentTransform)
      effect = ParticleSystemManager::Instance()->CreateSystem(name, true, starsEffectParentTransform.Get());
    if (effect) effect->Play();
  };
  const bool isRising = position.y > View().Centre().y;
  // Shown while rising above one factor and stopped while sinking below another, so hovering
  // around one height doesn't switch the stars on and off.
  if (!areStarsShown_ && isRising && gradientFactor_ > GradientFactorToShowStars) {
    areStarsShown_ = true;
    show(stars_, starsEffectName);
    show(milkyWay_, milkyWayEffectName);
  } else if (areStarsShown_ && !isRising && gradientFactor_ < GradientFactorToHideStars) {
    areStarsShown_ = false;
    for (const auto& effect : {stars_, milkyWay_})
      if (effect) effect->Stop();
  }
  if (gradientFactor_ == 0) ClearStars();
  if (!milkyWay_) return;
  Node& drifting = milkyWay_->GetNode();
  // Drifts against the view's movement, which gives it depth; the range stops it from wandering
  // off on a long flight.
  const Vec2 drift = drifting.Position() - way * milkyWaySpeed;
  drifting.SetPosition(
      {std::clamp(drift.x, -milkyWayRange, milkyWayRange), std::clamp(drift.y, -milkyWayRange, milkyWayRange)});
}

// Also wipes the stars still in the sky, where Stop alone is used for the slow goodbye in
// UpdateSky. The systems are kept for the next climb.
void CameraController::ClearStars() {
  for (const auto& effect : {stars_, milkyWay_}) {
    if (!effect) continue;
    effect->Stop();
    effect->Clear();
  }
}

// ---- shaking and fading ----

void CameraController::ApplyShakeWithDuration(float shakeDuration, float shakeRadius, int shakeConstraints) {
  if (shakeDuration <= 0) return;  // a hit that shakes nothing leaves a running shake alone
  // A new shake replaces a running one, time included; the two don't add up.
  shakeTime_ = 0;
  shakeDuration_ = shakeDuration;
  shakeRadius_ = shakeRadius;
  shakeConstraints_ = shakeConstraints;
}

void CameraController::UpdateShake(float deltaTime) {
  if (shakeDuration_ <= 0) return;
  shakeTime_ += deltaTime;
  Vec2 offset;
  if (shakeTime_ < shakeDuration_) {
    // The root spreads the points evenly over the disc; a plain random radius would crowd them in
    // the middle. A draw of 0.25 gives half the radius. In slow motion the shake shrinks with the
    // clock's scale.
    const float radius = shakeRadius_ * Clock::Main().Scale() * std::sqrt(static_cast<float>(Random::Unit()));
    offset = Vec2{radius, 0}.Turned(Random::Range(0.0f, 360.0f));
    // The constraints are bits: 1 holds the view still across, 2 holds it in height, and 3 does
    // both.
    if (shakeConstraints_ & 1) offset.x = 0;
    if (shakeConstraints_ & 2) offset.y = 0;
  } else {
    shakeDuration_ = 0;
  }
  // Also reached in the step in which the time runs out, when it puts the view back.
  mainCustomCamera->SetOffset(offset);
}

// Several senders can hold the screen faded, and it clears when the last one lets go. Removing the
// sender first means that fading in twice still counts once.
void CameraController::ChangeFade(bool isWhite, bool isFadeIn, float duration, const Component& sender) {
  const bool wasFaded = !fadeSenders_.empty();
  std::erase(fadeSenders_, sender.Id());
  if (isFadeIn) fadeSenders_.push_back(sender.Id());
  // Goes on only when the screen as a whole changes between clear and faded. If A has faded it and
  // B asks as well, B's colour and duration are ignored.
  if (!fadeSpriteRenderer || wasFaded == !fadeSenders_.empty()) return;
  // UpdateFade divides by this, so a duration of zero becomes a very short one.
  fadeDuration_ = std::max(duration, 0.001f);
  // Fading out keeps the colour that is on the screen.
  if (!isFadeIn) return;
  fadeTarget_ = isWhite ? Color{1, 1, 1, 1} : Color{fadeColor.r, fadeColor.g, fadeColor.b, fadeAlpha};
}

void CameraController::UpdateFade() {
  if (!fadeSpriteRenderer) return;
  // Real time, so fades work while the game is held. A frame of 0.02 in a fade of 0.5 moves it on
  // by 0.04.
  const float step = Clock::Main().UnscaledStep() / fadeDuration_;
  fadeProgress_ = std::clamp(fadeProgress_ + (fadeSenders_.empty() ? -step : step), 0.0f, 1.0f);
  // A flash covers a running fade, whose progress goes on beneath it. It is counted in updates,
  // not in seconds.
  const bool isFlashing = flashSteps_ > 0;
  if (isFlashing) --flashSteps_;
  fadeSpriteRenderer->SetEnabled(isFlashing || fadeProgress_ > 0);
  if (!fadeSpriteRenderer->IsEnabled()) return;
  // The view has moved and zoomed since the last step, so the sheet is fitted to it anew.
  fadeSpriteRenderer->size = ScreenSizeInWorld();
  fadeSpriteRenderer->GetNode().SetWorldPosition(View().Centre());
  fadeSpriteRenderer->color = isFlashing ? Color{1, 1, 1, 0.85f} : fadeTarget_;
  if (!isFlashing) fadeSpriteRenderer->color.a *= fadeProgress_;
}

// ---- lessons ----

float CameraController::WidthToSee(Vec2 place) const {
  constexpr float kPenguinAtMost = 0.88f;  // of the window's width
  // The place is expected to the left of the penguin. With him at 2000, the place at 340 and
  // HalfAnimal 100, the way is 1760 and the width 1760 / 0.88 = 2000. It is never narrower than
  // the present view.
  return std::max(View().Width(), (flyerPosition_.x - place.x + HalfAnimal) / kPenguinAtMost);
}
// The look widens to the sides and leaves the height alone, so a place below the lower edge is
// refused. One that already fits is accepted even if the view is wider than WidestLook.
bool CameraController::CanLookAt(Vec2 place) const {
  const Rect view = View();
  return view.min.y <= place.y && WidthToSee(place) <= std::max(view.Width(), WidestLook);
}
void CameraController::LookAt(Vec2 place) {
  lookedAt_ = place;
  const Rect view = View();
  const float widening = WidthToSee(place) / view.Width();
  // The left edge after widening, with the penguin keeping his share of the width: him at 2000,
  // the edge at 1500 and twice the width give 1000.
  const float left = flyerPosition_.x - (flyerPosition_.x - view.min.x) * widening;
  // Dividing the zoom by the widening gives the wider view. UpdateZoom plays this easing while
  // IsFlyingZoomingAvailable is off.
  finishZoom_ = {{ZoomFactor(), 0}, {ZoomFactor() / widening - ZoomFactor(), 0}, 0, LookDuration, &reviveOffsetCurve};
  isFinishZoomingAvailable_ = true;
  // Shifts further left when the place would still be cut off: with its outer side at 800 and the
  // edge at 1000, by -200. Never to the right.
  ChangeAdditionalOffset({std::min(0.0f, place.x - HalfAnimal - left), 0}, LookDuration, &reviveOffsetCurve);
}
// Forgetting the place also stops a change of resolution from looking there again.
void CameraController::LookBack() {
  lookedAt_.reset();
  ChangeAdditionalOffset({}, reviveOffsetDuration, &reviveOffsetCurve);
}

// ---- the end of a flight ----

void CameraController::ChangeAdditionalOffset(Vec2 target, float duration, const Curve* curve) {
  if (duration > 0) {
    // Starts from the offset as it is now, so a new target in the middle of an easing causes no
    // jump.
    offsetEasing_ = {additionalOffset_, target - additionalOffset_, 0, duration, curve};
    return;
  }
  // At once: the applied offset leaves the node and is forgotten, and the next Follow adds the
  // target in full. With 100 applied and a target of 30, the node goes back by 100 now and forward
  // by 30 then.
  GetNode().SetWorldPosition(GetNode().WorldPosition() - appliedOffset_);
  additionalOffset_ = target;
  appliedOffset_ = {};
  offsetEasing_ = {};
}

// While another hit is offered, the view has room for the bear and his words.
CameraController::Frame CameraController::Resting() const {
  if (levelState_ != LevelState::WaitingRevive) return {DefaultZoom(), 0};
  return {DefaultZoom() * reviveZoomMultiplier, revivePositionOffset.x};
}

// Eases to the resting penguin, also when it came down faster than the view.
void CameraController::FrameResting() {
  const auto [zoom, extraOffset] = Resting();
  upperY_ = defaultY_;
  // Begins at the view's present height, wherever the flight left it, and Follow plays it in place
  // of the limits.
  const float height = GetNode().WorldPosition().y;
  restingHeight_ = {{0, height}, {0, defaultY_ - height}, 0, restingHeightDuration, &deadCharacterOffsetCurve};
  // The penguin's final place, expressed at the present zoom. For 0.3 of 1000 with the zoom going
  // from 0.5 to 1 it is 150, which becomes 300 once the zoom is done.
  const float x = deadCharacterRelativeXPosition * Screen::size.x * ZoomFactor() / zoom;
  // The new offset replaces the applied one, so what is already in the position has to be counted
  // in.
  const float way = flyerPosition_.x - ScreenToWorldPoint({x, 0}).x + appliedOffset_.x + extraOffset;
  finishZoom_ = {
      {ZoomFactor(), 0}, {zoom - ZoomFactor(), 0}, 0, deadCharacterOffsetDuration, &deadCharacterOffsetCurve};
  isFinishZoomingAvailable_ = true;
  ChangeAdditionalOffset({way, 0}, deadCharacterOffsetDuration, &deadCharacterOffsetCurve);
}

void CameraController::Level_OnLevelStateChanged(LevelState state, Vec2) {
  levelState_ = state;
  if (state == LevelState::Flying) {
    isFlightStarted_ = true;
    IsFlyingZoomingAvailable = true;
    return;
  }
  IsFlyingZoomingAvailable = false;
  // The penguin is up again, but the view still rests on him. Clearing appliedOffset_ without
  // moving the node makes the present position the new base. The first call then sets the gap to
  // the flight frame as an offset, which keeps the picture still, and the second eases that gap
  // away. Swapping the two would lose the easing.
  if (state == LevelState::Revived) {
    isFinishZoomingAvailable_ = isSwimming_ = false;
    appliedOffset_ = {};
    ChangeAdditionalOffset({std::max(WayToFlightFrame(), 0.0f), 0}, 0, nullptr);
    ChangeAdditionalOffset({}, reviveOffsetDuration, &reviveOffsetCurve);
  }
  // Without a flight the penguin hasn't moved, and there is nothing to settle on.
  if (!isFlightStarted_) return;
  if (state == LevelState::WaitingRevive || state == LevelState::Finish) FrameResting();
}

// A launch frees the height and takes its own settings; a return to plain flying brings the usual
// ones back. Other states change neither, so an ability keeps what was in force.
void CameraController::FlyingCharacter_OnStateChanged(FlyingCharacter&, FlyingCharacterState state) {
  flyerState_ = state;
  if (state == FlyingCharacterState::SpaceLaunch) {
    upperY_ = kUnlimited;
    current_ = &cosmosLaunchCameraControllerSettings;
  } else if (state == FlyingCharacterState::Flying) {
    if (!IsCameraFollowCharacter || GetNode().WorldPosition().y <= defaultY_ + 1) upperY_ = defaultY_;  // as above
    current_ = &rizadoZivevCameraControllerSettings;
  }
}

// Sets the wish alone; UpdateCameraController moves the lower limit towards it step by step.
void CameraController::EnableSwimming(bool isEnabled) { isSwimming_ = isEnabled; }
