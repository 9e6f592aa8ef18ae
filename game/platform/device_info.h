/*
 * Answers questions about the device with fixed values, and lets a platform replace those it can
 * find out. DeviceInfo_Android replaces two, the choice of a Chinese language and the type of
 * network, and inherits the rest.
 */
#pragma once

#include <string>

#include "game/core/text/languages.h"

// What only some platforms can tell about the device.
class DeviceInfo_QM : public QM::LanguageHooks {
public:
    enum class NetworkType { Unknown, Ethernet, WiFi, Mobile, G2, G3, G4 };

    static DeviceInfo_QM& Instance();  // the Android one, which asks on which platform it runs

    engine::DeviceLanguage SelectPreferredChineseLanguage(engine::DeviceLanguage lang) const override { return lang; }
    virtual std::string GetCountryCodeString() const { return "GB"; }
    virtual bool ForceTouchSupported() const { return false; }
    virtual bool ForceTouchSupportedAndEnabled() const { return false; }
    virtual NetworkType GetActiveNetworkType() const { return NetworkType::WiFi; }
    std::string GetActiveNetworkTypeString() const;

private:
    // Final, so a platform changes the country only by overriding GetCountryCodeString, and the
    // language hooks get the same answer as other callers.
    std::string CountryCode() const final { return GetCountryCodeString(); }
};

class DeviceInfo_Android : public DeviceInfo_QM {
public:
    engine::DeviceLanguage SelectPreferredChineseLanguage(engine::DeviceLanguage lang) const override;
    NetworkType GetActiveNetworkType() const override;
};
