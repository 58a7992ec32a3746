/*
 * Declares components that fit a node's position, scale or collider to the screen through one
 * shared start sequence. OnCreate calls Init, which calls the subclass's UpdateSize, and that
 * reads the factors and rounding from the reflected fields. A new kind of setter needs only its
 * own fields and an UpdateSize.
 */
#pragma once
#include "engine/scene/component.h"
#include "toolkit/layout/size_helper.h"

// Brings its node to the size of the screen, once, when it is created.
class SizeSetter : public Component {
 public:
  bool destroyAfterInit = false;
  RoundFloatEnum roundFloatPreference = RoundFloatEnum::DontRoundFloat;
  REFLECT(SizeSetter, destroyAfterInit, roundFloatPreference)

  void OnCreate() override { Init(); }
  void Init();
  void ForceInit();  // once more
  virtual void UpdateSize() = 0;

 private:
  // Set by Init and ForceInit alike: after an early ForceInit, Init returns at once and
  // destroyAfterInit has no effect.
  bool start_ = false;
};

class PositionSetter : public SizeSetter {
 public:
  SizeFactor positionFactorType = SizeFactor::MinFactor;
  REFLECT(PositionSetter, positionFactorType)
  void UpdateSize() override;
};

class ScaleSetter : public SizeSetter {
 public:
  SizeFactor scaleFactorType = SizeFactor::MinFactor;
  REFLECT(ScaleSetter, scaleFactorType)
  void UpdateSize() override;
};

class ColliderSetter : public SizeSetter {
 public:
  SizeFactor colliderFactorType = SizeFactor::MinFactor;
  Fit colliderFitType = Fit::DontFit;
  SizeFactor positionFactorType = SizeFactor::MinFactor;
  REFLECT(ColliderSetter, colliderFactorType, colliderFitType, positionFactorType)
  void UpdateSize() override;
};

// Masks take the size of their rectangle by themselves.
class MaskSetter : public SizeSetter {
 public:
  SizeFactor maskFactorType = SizeFactor::MinFactor, positionFactorType = SizeFactor::MinFactor;
  REFLECT(MaskSetter, maskFactorType, positionFactorType)
  void UpdateSize() override {}
};
