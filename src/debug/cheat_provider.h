#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

class Services;

struct CheatMethod {
  std::string MethodName;
  std::function<void()> MethodAction;
  std::string CategoryName;  // empty: that of the one before it
};

// Knows what testers may do to the game. One line in its source file makes a provider known:
//
//   template struct RegisteredCheats<CheatsProvider>;
class ICheatProvider {
 public:
  virtual ~ICheatProvider() = default;
  virtual std::vector<CheatMethod> OptionalCheats() { return {}; }
};

using CheatProviderFactory = std::function<std::unique_ptr<ICheatProvider>(Services&)>;
inline std::vector<CheatProviderFactory>& CheatProviders() {
  static std::vector<CheatProviderFactory> factories;
  return factories;
}
template <class T>
struct RegisteredCheats {
  static const bool done;
};
template <class T>
const bool RegisteredCheats<T>::done =
    (CheatProviders().push_back([](Services& services) { return std::make_unique<T>(services); }), true);
