#pragma once

class Services;

// What the staged start itself is made of.
struct MainInstaller {
  static void InstallBindings(Services& services);
};
