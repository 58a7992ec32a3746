/*
 * Keeps an upgrade's level in the preferences and computes its price and value from it. Both go
 * through CalculateFloatValue, which reads a list by level or blends two ends along a curve.
 * Remote settings may replace those ends. The collision upgrade uses the same level to choose a
 * velocity setting or to assemble one whose curve is blended when it is evaluated.
 */
#include "economy/upgrades/upgrade_info.h"

#include "core/logging/custom_debug.h"
#include "core/prefs/custom_prefs.h"
#include "engine/math/vec2.h"
#include "engine/reflect/outside_text.h"

template struct Registered<UpgradeInfo>;
template struct Registered<UpgradeCollision>;

// The name of the type is the key, so renaming an enum value loses the stored level, and two
// upgrades of one type share it. Levels start at 1.
int UpgradeInfo::Level() const { return CustomPrefs::GetInt(NameOf(upgradeType), 1); }
void UpgradeInfo::SetLevel(int level) {
  // std::clamp needs an upper bound no lower than the lower one, and MaxLevel can be 0 when the
  // lists are empty; hence the inner max.
  CustomPrefs::SetInt(NameOf(upgradeType), std::clamp(level, 1, std::max(1, MaxLevel())));
}
void UpgradeInfo::UpgradeLevel(const std::string& reason, float price) {
  // Stored before the event is raised, so listeners that ask for the level already get the new
  // one.
  SetLevel(Level() + 1);
  OnUpgrade.Raise(*this, reason, price);
}

float UpgradeInfo::CalculateFloatValue(bool isUseCurve, const std::vector<float>& list, float start, float finish,
                                       const Curve& curve) const {
  const int level = Level();
  if (!isUseCurve) {
    // The level itself is the index, and levels beyond the list read its last entry: with 5
    // entries, level 3 reads index 3 and level 7 reads index 4.
    if (!list.empty()) return list[std::min(static_cast<std::size_t>(std::max(level, 0)), list.size() - 1)];
    CustomDebug::LogWarning("Values array for upgrade {} is empty!", NameOf(upgradeType));
    return 0;
  }
  if (MaxLevel() <= 0) {
    CustomDebug::LogWarning("Max level for upgrade {} should be >= 0!", NameOf(upgradeType));
    return 0;
  }
  // Level 25 of 100 gives 0.25; without a curve, a price from 100 to 10000 is then 2575. The
  // second clamp keeps a curve that overshoots from leaving the range.
  const float t = Clamp01(static_cast<float>(level) / static_cast<float>(MaxLevel()));
  return Lerp(start, finish, Clamp01(curve.IsEmpty() ? t : curve(t)));
}

namespace {
struct UpgradeConfig {
  UpgradeType type = UpgradeType::None;
  int startPrice = 0, finishPrice = 0, startValue = 0, finishValue = 0;
  static constexpr int kMostValue = 100000;  // a throw of that force comes down after 400 km
  REFLECT(UpgradeConfig, type, (startPrice, .min = 0), (finishPrice, .min = 0),
          (startValue, .min = 0, .max = kMostValue), (finishValue, .min = 0, .max = kMostValue))
};
}  // namespace

void UpgradeInfo::ApplyRemoteConfigs() {
  if (!isUseCurveForPrice && !isUseCurveForValues && prices.size() != values.size())
    CustomDebug::LogWarning("Values count should be equal to prices count in upgrade {}", NameOf(upgradeType));
  std::vector<UpgradeConfig> configs;
  // Text that can't be read, or that has no entry for this type, leaves the built-in numbers as
  // they are. Only the ends are replaced, so an upgrade that reads lists doesn't notice.
  if (!ReadOutsideText("UpgradeConfigs", UpgradeConfigs, configs)) return;
  const auto own = std::ranges::find(configs, upgradeType, &UpgradeConfig::type);
  if (own == configs.end()) return;
  startPrice = static_cast<float>(own->startPrice);
  finishPrice = static_cast<float>(own->finishPrice);
  startValue = static_cast<float>(own->startValue);
  finishValue = static_cast<float>(own->finishValue);
}

float VelocityInfo::CalculateCurvedFactor(float inputFactor) const {
  // A curve of its own wins. Blending needs all three borrowed curves, present and not empty;
  // otherwise the input comes back unchanged.
  if (!velocityCurve.IsEmpty()) return velocityCurve(inputFactor);
  if (!startCurve || !finishCurve || !curveChangingCurve) return inputFactor;
  if (startCurve->IsEmpty() || finishCurve->IsEmpty() || curveChangingCurve->IsEmpty()) return inputFactor;
  return Lerp((*startCurve)(inputFactor), (*finishCurve)(inputFactor),
              Clamp01((*curveChangingCurve)(curveChangingFactor)));
}
VelocityInfo UpgradeCollision::CurrentVelocityValue() const {
  if (!isUseCurveForValues) {
    if (!velocityInfos.empty())
      return velocityInfos[std::min(static_cast<std::size_t>(Level()), velocityInfos.size() - 1)];
    CustomDebug::LogWarning("Velocity array for upgrade {} is empty!", NameOf(upgradeType));
    return {};
  }
  VelocityInfo info;
  info.maxVelocity =
      CalculateFloatValue(true, {}, startVelocityInfo.maxVelocity, finishVelocityInfo.maxVelocity, maxVelocityCurve);
  // These point into this upgrade, so the returned info must not be used after the upgrade is
  // gone.
  info.startCurve = &startVelocityInfo.velocityCurve;
  info.finishCurve = &finishVelocityInfo.velocityCurve;
  info.curveChangingCurve = &velocityCurveCurve;
  info.curveChangingFactor = maxLevel > 0 ? static_cast<float>(Level()) / static_cast<float>(maxLevel) : 0;
  return info;
}
