#pragma once

#include <string>

#include "engine/objects/scene_object.h"
#include "game/core/messages/messaging.h"

namespace Messages {
inline constexpr QM::Message<> OnTL_StitchedRegistryChanged{"OnTL_StitchedRegistryChanged"};  // a marker was added
inline constexpr QM::Message<std::string> OnTL_StitchedMarkerRemoved{"OnTL_StitchedMarkerRemoved"};
}  // namespace Messages

// A place that animations and the tutorial find by name while it is enabled: the gold counter, a card.
class StitchedMarker : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<StitchedMarker>& type);
    static StitchedMarker& CreateNewMarker(engine::SceneObject* parent, const std::string& hintId,
                                           bool requiresFormatting);

    const std::string& HintID() const { return m_hintID; }
    // Fills the "{0}" of an id that waits for it, for good, and registers the marker.
    void FormatID(const std::string& value);

    void OnEnabled() override;
    void OnDisabled() override { Withdraw(); }
    void OnDestroyed() override { Withdraw(); }

private:
    void Withdraw();

    std::string m_hintID;
    bool m_requiresFormatting = false;
};

// Which marker holds which name.
class StitchedHintRegistry {
public:
    static StitchedMarker* GetKeyValue(const std::string& key);                // or none
    static void AddToRegistry(const std::string& key, StitchedMarker& value);  // removes another holder first
    static void RemoveFromRegistry(const std::string& key);                    // announced even when nobody held it
};

// The name of a marker to look for. In content: that name as a text.
class StitchedHint {
public:
    StitchedHint() = default;
    explicit StitchedHint(std::string hintID) : m_hintID(std::move(hintID)) {}

    const std::string& HintID() const { return m_hintID; }
    void CheckHintAgainstRegistry(engine::Ref<engine::Transform>& targetValue) const;  // the marker's, or none

private:
    std::string m_hintID;
};

template <>
struct engine::FieldKind<StitchedHint> : engine::PlainField<StitchedHint> {
    static void Load(const ContentNode& node, StitchedHint& value, Loading& loading);
};
