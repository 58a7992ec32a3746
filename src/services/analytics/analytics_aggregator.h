#pragma once
#include <deque>
#include <optional>
#include <set>

#include "core/scheduling/frame_time_cap.h"
#include "engine/scene/event.h"
#include "services/analytics/analytic_validation.h"

// The one way from everything that reports to the back ends. Events wait, in order, while the player hasn't
// answered or their back end isn't there; a no drops them; a yes lets them go, spread over frames.
class AnalyticsAggregator {
 public:
  AnalyticsServiceType Defaults = AnalyticsServiceType::AppMetrica;  // who gets what is for nobody in particular
  std::size_t MaxBufferedEvents = 1000;                              // of each kind, while they may not leave
  Event<AnalyticsServiceType, const std::string&> EventSent;         // after each delivery
  AnalyticValidationSettings ValidationSettings = AnalyticValidationSettings::Disabled();  // of debug builds

  void SendEvent(const std::string& eventName, AnalyticsParameters parameters, bool sendBuffer,
                 AnalyticsServiceType services = AnalyticsServiceType::Default);
  // At once, and only with the player's consent. Returns how many back ends got it.
  int SendToServicesExcept(AnalyticsServiceType excluded, const std::string& eventName,
                           const AnalyticsParameters& parameters);
  void AddEventsParametersPatcher(std::function<void(AnalyticsEvent&)> patcher) {
    patchers_.push_back(std::move(patcher));
  }
  AnalyticsParameters PatchParameters(const std::string& eventName, AnalyticsParameters parameters) const;

  void AddService(AnalyticsServiceType type, IAnalyticsSender& target);  // in place of an earlier one of that type
  void SetHasUserConsent(bool hasConsent);
  void SendBuffer();
  bool HasUserConsent() const { return hasUserConsent_.value_or(false); }
  std::optional<bool> UserConsent() const { return hasUserConsent_; }  // nothing: not answered

 private:
  struct Target {
    AnalyticsServiceType type;
    IAnalyticsSender* sender;
  };
  struct Kept {
    AnalyticsServiceType kind;
    std::deque<AnalyticsEvent> events = {};
    bool isOverflowLogged = false;
  };
  static bool Meet(AnalyticsServiceType a, AnalyticsServiceType b) { return (a & b) != AnalyticsServiceType::Default; }
  bool IsServed(AnalyticsServiceType kind) const;
  void Keep(Kept& kept, const AnalyticsEvent& event) const;
  int Deliver(AnalyticsServiceType kinds, const AnalyticsEvent& event, bool sendBuffer);
  void RequestFlush(AnalyticsServiceType services);
  Task<> FlushEvents();

  std::vector<std::function<void(AnalyticsEvent&)>> patchers_;
  std::vector<Target> targets_;  // in order of registration
  std::array<Kept, 4> kept_{{{AnalyticsServiceType::Firebase},
                             {AnalyticsServiceType::AppMetrica},
                             {AnalyticsServiceType::Facebook},
                             {AnalyticsServiceType::Appsflyer}}};
  std::optional<bool> hasUserConsent_;
  AnalyticsServiceType servicesToFlush_ = AnalyticsServiceType::Default;
  bool isFlushing_ = false;
  FrameTimeCap frameTimeCap_{10};
  std::optional<Task<>> flush_;
};
