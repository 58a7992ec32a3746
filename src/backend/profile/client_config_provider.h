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

// What new connection settings start with.
struct Certificates {
  Asset<CertificateAsset> rootCertificate, certificate;
  Asset<CertificateKeyAsset> certificateKey;
  REFLECT(Certificates, (rootCertificate, .optional = true), (certificate, .optional = true),
          (certificateKey, .optional = true))
};
struct DefaultCertificatesProvider : SettingsSingleton<DefaultCertificatesProvider> {
  Certificates development, release;
  REFLECT(DefaultCertificatesProvider, development, release)
};

// The authored connections: the game takes the release one, testers may ask for the other.
class ClientConfigProvider : public SettingsSingleton<ClientConfigProvider> {
 public:
  ClientConfig GetConfig() const { return GetReleaseConfig(); }
  ClientConfig GetReleaseConfig() const { return ToConfig(release); }
  ClientConfig GetDevelopmentConfig() const { return ToConfig(development); }
  static ClientConfig ToConfig(const SerializedConfig& serializedConfig);
  void Reset();  // to no connection, with the default certificates at hand

  SerializedConfig development, release;
  bool forceUseReleaseSetup = false;  // a note of the author's; the game always takes the release one
  REFLECT(ClientConfigProvider, development, release, forceUseReleaseSetup)
};
