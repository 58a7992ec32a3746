/*
 * Turns what happens in the promotion into named analytics events with text parameters. The public
 * methods choose the event name and its keys, and all go through Send, which flushes the buffer
 * after each event instead of leaving it to wait for others.
 */
#pragma once
#include "services/analytics/analytics_sender_service.h"

// Reports what becomes of the partner's promotion, each event at once.
class ZivazadAnalyticsSender {
 public:
  explicit ZivazadAnalyticsSender(IAnalyticsSenderService& analyticsSender) : analyticsSender_(analyticsSender) {}
  // The response comes first and the request second; both are strings, so swapped arguments would
  // still compile.
  void AnalyticsZivazadAPI(const std::string& response, const std::string& request) const {
    Send("zivazad_api", {{"response", response}, {"request", request}});
  }
  void AnalyticsZivazadError(const std::string& error, const std::string& source) const {
    // The event name is a general one, so the source has to say where the error arose.
    Send("error", {{"error", error}, {"source", source}});
  }
  void AnalyticsZivazadIcon(const std::string& action) const { Send("zivazad_icon", {{"action", action}}); }
  void SendPopup(const std::string& popupId, const std::string& reason, const std::string& result) const {
    Send("pop_up", {{"pop_up_id", popupId}, {"show_reason", reason}, {"result", result}});
  }
  void AnalyticsZivazadAction(const std::string& action, const std::string& taskId) const {
    Send("zivazad_action", {{"action", action}, {"task_id", taskId}});
  }

 private:
  void Send(const std::string& name, AnalyticsParameters parameters) const {
    analyticsSender_.SendEvent(name, std::move(parameters), false, true);
    analyticsSender_.SendBuffer();
  }
  IAnalyticsSenderService& analyticsSender_;
};
