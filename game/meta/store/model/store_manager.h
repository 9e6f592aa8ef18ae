#pragma once

#include "game/core/services/installed.h"

// Offers packs between two screens. Without a store there are none.
class StorePackInterstitialManager : public QM::Installed<StorePackInterstitialManager> {
public:
    virtual ~StorePackInterstitialManager() = default;

    virtual bool ShouldShowInterstitial() const { return false; }
    virtual void AttemptShowInterstital_StarterPacks() {}
};

// What is on offer. Until the store is handed in, nothing is.
class StoreManager : public QM::Installed<StoreManager> {
public:
    virtual ~StoreManager() = default;

    virtual void ClearCachedImages() {}
};
