#pragma once
#include "services/alerts/remote_alert_service.h"

class DebugTool;
class Services;

ENUM(RemoteAlertTestChannel, Default = 0, Current = 1, Develop = 2, Release = 3)

// Sends alerts on purpose, to see whether they arrive: by the game's own service, or to either server. Each carries
// a short tag by which testers find theirs.
class RemoteAlertTests {
 public:
  explicit RemoteAlertTests(Services& services);
  void AddOptions(DebugTool& tool);

  RemoteAlertMessage Send(RemoteAlertTestChannel channel);
  std::string UpdateTestMessageHash();
  std::string GetOrCreateTestMessageHash();
  void ClearQueue();

 private:
  // The service of one server, made when it is first needed; null without that server's address.
  struct Auxiliary {
    AlertServiceProfile profile;
    const char *logKey, *name, *queueKey;
    std::unique_ptr<GrpcServicesProvider> provider = {};
    std::unique_ptr<RemoteAlertService> service = {};
  };
  void InitializeWhatWaits();
  RemoteAlertService* ServiceOf(Auxiliary& auxiliary);
  void SendTo(Auxiliary& auxiliary, const RemoteAlertMessage& message);
  void ClearQueue(Auxiliary& auxiliary);

  Services& services_;
  Auxiliary develop_{AlertServiceProfile::Develop, "DevelopChannel", "develop", "RemoteAlertQueue.Test.Develop"};
  Auxiliary release_{AlertServiceProfile::Release, "ReleaseChannel", "release", "RemoteAlertQueue.Test.Release"};
};
