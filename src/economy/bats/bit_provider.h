/*
 * Declares the lookups in the catalogue of bats and the provider that answers them from a loaded
 * config. Until Initialize has run, the provider reads an empty config: there are no bats, and the
 * default type is the preset Bit. Pointers and references it returns lead into the config, so
 * callers don't own them.
 */
#pragma once
#include "economy/bats/bit_info.h"
#include "engine/time/task.h"

// The catalogue of bats, for lookups. What it doesn't have is answered with null.
class IBitProvider {
 public:
  virtual ~IBitProvider() = default;
  virtual Task<> Initialize() = 0;
  virtual BitType DefaultBitType() const = 0;
  virtual const std::vector<BitInfo>& BitInfos() const = 0;
  virtual const BitInfo* FindBitInfo(BitType type) const = 0;
  virtual const GUIBitBoosterInfo* FindGuiBoosterInfo(BitBoosterType type) const = 0;
};

class BitProvider : public IBitProvider {
 public:
  Task<> Initialize() override;
  BitType DefaultBitType() const override { return config_->DefaultBitType; }
  const std::vector<BitInfo>& BitInfos() const override { return config_->BitInfos; }
  const BitInfo* FindBitInfo(BitType type) const override;
  const GUIBitBoosterInfo* FindGuiBoosterInfo(BitBoosterType type) const override;

 private:
  // Points to the empty config from the start, so the getters can read through it without a check.
  const BitsConfig* config_ = &kEmpty;
  static const BitsConfig kEmpty;
};
