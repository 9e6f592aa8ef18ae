#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/core/messages/messaging.h"
#include "game/core/services/singleton.h"

namespace Messages {
inline constexpr QM::Message<> OnCTAUpdate{"OnCTAUpdate"};
}

// Knows for each key whether something there wants the player's attention, and whether the player has seen it. A
// subclass says when and how that is worked out; there is none unless a scene brings one.
class CallToActionManager_QM : public QM::Singleton<CallToActionManager_QM> {
public:
    struct CTAData {
        int m_itemType = 0;  // the subclass's own kinds
        bool m_isShowing = false;
        bool m_isSeen = false;
    };

    static void Describe(engine::TypeBuilder<CallToActionManager_QM>& type);

    CTAData GetDataForKey(const std::string& key) const;
    void SetSeen(const std::string& key) {
        m_CTADict[key].m_isSeen = true;
    }  // elements hear of it with the next update

    void OnCreated() override { OnAwake(this); }
    void OnStarted() override { AddListeners(); }

protected:
    virtual void AddListeners() = 0;  // each calls ListenerCallback
    virtual void SetupDict() = 0;
    virtual void UpdateCTA() = 0;  // these two fill m_toChangeDict

    void ListenerCallback();
    void ApplyAndNotify();

    std::map<std::string, CTAData> m_CTADict;
    std::map<std::string, CTAData> m_toChangeDict;
};

// Shows a highlight while any of its keys wants attention, and a marker until all were seen.
class CallToActionElement_QM : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CallToActionElement_QM>& type);

    // These two show with the next update.
    void AddID(std::string id) { ids.push_back(std::move(id)); }
    void ClearIDs() { ids.clear(); }
    void UpdateCTA();

    void OnEnabled() override;
    void OnDisabled() override;  // a single key counts as seen from then on

protected:
    virtual void SetAppearance();
    virtual void AddListener();
    virtual void RemoveListener();

    std::vector<std::string> ids;
    engine::Ref<engine::SceneObject> m_CTAObj;
    engine::Ref<engine::SceneObject> m_unseenObj;

    bool m_isShowing = false;
    bool m_isSeen = false;

private:
    QM::Listening m_listening;
};
