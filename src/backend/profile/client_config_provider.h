#pragma once
#include <string>

#include "core/singletons/settings_singleton.h"

// How to reach the backend. Without an address there is none.
struct ClientConfig {
  std::string url;
  bool useSslConnection = false;
  std::string rootCertificate, certificate, certificateKey;  // PEM; empty without TLS
};

struct CertificateAsset {
  std::string data;
  REFLECT(CertificateAsset, data)
};
struct CertificateKeyAsset {
  std::string data;
  REFLECT(CertificateKeyAsset, data)
};

struct SerializedConfig {
  std::string url;
  bool useSslConnection = false;
  Asset<CertificateAsset> rootCertificate, certificate;
  Asset<CertificateKeyAsset> certificateKey;
  REFLECT(SerializedConfig, url, useSslConnection, (rootCertificate, .optional = true), (certificate, .optional = true),
          (certificateKey, .optional = true))
};

// The authored connections: the game takes the release one, testers may ask for the other.
class ClientConfigProvider : public SettingsSingleton<ClientConfigProvider> {
 public:
  ClientConfig GetConfig() const { return GetReleaseConfig(); }
  ClientConfig GetReleaseConfig() const { return ToConfig(release); }
  ClientConfig GetDevelopmentConfig() const { return ToConfig(development); }
  static ClientConfig ToConfig(const SerializedConfig& serializedConfig);

  SerializedConfig development, release;
  REFLECT(ClientConfigProvider, development, release)
};
