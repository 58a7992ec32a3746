#pragma once
#include <string>

// The parts of an application's identifier, such as "org.maker.game", and what stores derive from it. All are empty
// when it has fewer than three parts.
class BundlePrefix {
 public:
  explicit BundlePrefix(const std::string& identifier) {
    const auto first = identifier.find('.'), second = identifier.find('.', first + 1);
    if (first == std::string::npos || second == std::string::npos) return;
    id_ = identifier;
    split_ = second;
  }
  const std::string& BundleID() const { return id_; }
  std::string BundleCompanyID() const { return id_.substr(0, split_); }
  std::string BundleAppID() const { return id_.empty() ? "" : id_.substr(split_ + 1); }
  std::string PrefixBundleID() const { return id_.empty() ? "" : id_ + "."; }
  std::string PrefixLeaderboardID() const { return id_.empty() ? "" : id_ + ".gc.lb."; }
  std::string PrefixAchievementID() const { return id_.empty() ? "" : id_ + ".gc.ach."; }

 private:
  std::string id_;
  std::size_t split_ = 0;  // the second dot
};
