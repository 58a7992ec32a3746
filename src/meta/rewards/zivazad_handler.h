#pragma once
#include <string>

// The partner's promotion: codes for distances flown.
class IZivazadHandler {
 public:
  virtual ~IZivazadHandler() = default;
  virtual bool IsZivazadEnabled() const = 0;
  virtual bool IsCodeAvailable() const = 0;
  virtual int DailyCodesCount() const = 0;  // earned today
  virtual int TotalCodesCount() const = 0;
  bool IsNeedShowZivazadWindow = false;
};
class IZivazadAnalyticsSender {
 public:
  virtual ~IZivazadAnalyticsSender() = default;
  virtual void SendPopup(const std::string& popupId, const std::string& reason, const std::string& result) = 0;
};
