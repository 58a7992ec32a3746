#pragma once

class Services;

// The long-lived services that the loading steps and the game find by interface.
struct ServicesInstaller {
  static void InstallBindings(Services& services);
};
