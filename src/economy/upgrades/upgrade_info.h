#pragma once
#include "engine/animation/curve.h"
#include "engine/render/texture.h"
#include "engine/scene/component.h"

ENUM(UpgradeType, None = 0, BeatForce = 1, GroundCollision = 2, MaxVelocity = 8, Ability = 14, Generation = 101,
     VelocityIncreasing = 102, MaxVelocityDecreaseTime = 103, DraggingHeight = 104, DraggingVelocityFactor = 105)

// One thing that gets better: its level, the price of the next one, and what it is worth now. Price and
// value come from lists by level, or from a start and an end joined by a curve.
class UpgradeInfo : public Component {
 public:
  static inline Event<UpgradeInfo&, const std::string&, float> OnUpgrade;  // how the level was got, and its price

  REFLECT(UpgradeInfo, upgradeType, upgradeName, upgradeDescription, (sprite, .optional = true), maxLevel,
          isUseCurveForPrice, prices, startPrice, finishPrice, priceCurve, isUseCurveForValues, values, startValue,
          finishValue, valueCurve, rouletteText, (UpgradeConfigs, .remote = "UpgradeConfigs"))

  UpgradeType Type() const { return upgradeType; }
  const std::string& UpgradeName() const { return upgradeName; }
  const std::string& UpgradeDescription() const { return upgradeDescription; }
  const Asset<Texture>& Sprite() const { return sprite; }
  const std::string& RouletteText() const { return rouletteText; }

  int Level() const;
  virtual int MaxLevel() const { return isUseCurveForPrice ? maxLevel : static_cast<int>(prices.size()); }
  bool IsComplete() const { return Level() >= MaxLevel(); }
  float CurrentPrice() const {
    return CalculateFloatValue(isUseCurveForPrice, prices, startPrice, finishPrice, priceCurve);
  }
  virtual float CurrentValue() const {
    return CalculateFloatValue(isUseCurveForValues, values, startValue, finishValue, valueCurve);
  }
  virtual void UpgradeLevel(const std::string& reason, float price);

  void ApplyRemoteConfigs();  // once, when it is made

 protected:
  void SetLevel(int level);
  float CalculateFloatValue(bool isUseCurve, const std::vector<float>& list, float start, float finish,
                            const Curve& curve) const;

  UpgradeType upgradeType = UpgradeType::None;
  std::string upgradeName, upgradeDescription;  // text keys
  Asset<Texture> sprite;
  int maxLevel = 100;
  bool isUseCurveForPrice = true;
  std::vector<float> prices;
  float startPrice = 100, finishPrice = 10000;
  Curve priceCurve;
  bool isUseCurveForValues = true;
  std::vector<float> values;
  float startValue = 100, finishValue = 10000;
  Curve valueCurve;
  std::string rouletteText;
  std::string UpgradeConfigs;  // a JSON list that may replace prices and values
};

// How the ground gives speed back.
struct VelocityInfo {
  float maxVelocity = 0;
  Curve velocityCurve;
  REFLECT(VelocityInfo, maxVelocity, velocityCurve)

  // Filled by the upgrade: the first level's curve blends into the last one's.
  const Curve *startCurve = nullptr, *finishCurve = nullptr, *curveChangingCurve = nullptr;
  float curveChangingFactor = 0;
  float CalculateCurvedFactor(float inputFactor) const;
};
class UpgradeCollision : public UpgradeInfo {
 public:
  REFLECT(UpgradeCollision, velocityInfos, startVelocityInfo, finishVelocityInfo, maxVelocityCurve, velocityCurveCurve)
  VelocityInfo CurrentVelocityValue() const;

 private:
  std::vector<VelocityInfo> velocityInfos;
  VelocityInfo startVelocityInfo, finishVelocityInfo;
  Curve maxVelocityCurve, velocityCurveCurve;
};
