/*
 * Binds LoadingsManager as itself for LoaderScreen and as the progress subscriber for
 * GameBootstrap.
 */
#include "app/bindings/main_installer.h"

#include "app/loader/loadings_manager.h"
#include "engine/scene/services.h"

void MainInstaller::InstallBindings(Services& services) {
  services.Bind<LoadingsManager, LoadingsManager, IOnLoadProgressSubscriber>();
}
