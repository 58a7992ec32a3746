/*
 * Turns the authored connection settings into the plain texts from which a channel is made, and
 * sets them back to their defaults.
 */
#include "backend/profile/client_config_provider.h"

template struct RegisteredSettings<CertificateAsset>;
template struct RegisteredSettings<CertificateKeyAsset>;

ClientConfig ClientConfigProvider::ToConfig(const SerializedConfig& serializedConfig) {
  ClientConfig config{serializedConfig.url, serializedConfig.useSslConnection};
  // Without TLS the certificates are left out, even where assets are assigned.
  if (!config.useSslConnection) return config;
  // An asset that isn't assigned becomes an empty text, not an error.
  const auto text = [](const auto& asset) { return asset ? asset->data : ""; };
  config.rootCertificate = text(serializedConfig.rootCertificate);
  config.certificate = text(serializedConfig.certificate);
  config.certificateKey = text(serializedConfig.certificateKey);
  return config;
}

// Both configs are replaced whole, so address and TLS flag are cleared too. The certificates have
// no effect until TLS is switched on again.
void ClientConfigProvider::Reset() {
  const auto start = [](const Certificates& certificates) {
    return SerializedConfig{.rootCertificate = certificates.rootCertificate,
                            .certificate = certificates.certificate,
                            .certificateKey = certificates.certificateKey};
  };
  const auto& defaults = DefaultCertificatesProvider::Instance();
  development = start(defaults.development);
  release = start(defaults.release);
}
