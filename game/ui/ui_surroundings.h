#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "engine/objects/scene.h"
#include "game/core/services/installed.h"
#include "game/core/text/date_time_helper.h"

// What the interface needs of the application around it. Each class is handed in by the folder that implements it.

// Scenes may lie in bundles; until someone knows of those, the engine loads them.
class UISceneLoading : public QM::Installed<UISceneLoading> {
public:
    virtual ~UISceneLoading() = default;

    virtual std::shared_ptr<engine::AsyncOperation> LoadSceneAsync(const std::string& sceneName) {
        return engine::Scenes::LoadAsync(sceneName, engine::LoadSceneMode::Additive);
    }
};

class UIAssetRelease : public QM::Installed<UIAssetRelease> {
public:
    virtual ~UIAssetRelease() = default;

    virtual void RequestUnloadUnusedAssets() {}
};

// From the start of the menus until a battle or a reload takes them away. Their screens stand a little longer, behind a
// curtain: whatever opens there then is lost from sight.
class FrontEndPresence : public QM::Installed<FrontEndPresence> {
public:
    virtual ~FrontEndPresence() = default;

    virtual bool IsActive() const { return false; }
};

class UILoadingScreens : public QM::Installed<UILoadingScreens> {
public:
    virtual ~UILoadingScreens() = default;

    virtual bool AreFinished() const { return true; }  // none is queued, and the general-purpose one has faded away
    virtual bool IsGeneralPurposeFullyVisible() const { return false; }
    virtual int NumActive() const { return 0; }  // without the general-purpose one
};

class UIConnectionLostPopup : public QM::Installed<UIConnectionLostPopup> {
public:
    virtual ~UIConnectionLostPopup() = default;

    virtual void Show(bool /*preLocalized*/, const std::string& /*titleText*/, const std::string& /*bodyText*/) {}
    virtual void Hide() {}
    virtual bool IsShown() const { return false; }  // until it has gone
    virtual bool IsTweeningOut() const { return false; }
};

// None: not known.
class UIServerStatus : public QM::Installed<UIServerStatus> {
public:
    virtual ~UIServerStatus() = default;

    virtual std::optional<QM::DateTime> ServerTimeNow() const { return std::nullopt; }
    virtual std::int64_t EstTimeUp() const { return 0; }  // the end of the maintenance, in Unix seconds; 0: not known
};
