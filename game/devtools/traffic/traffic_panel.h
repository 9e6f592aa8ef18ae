#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/canvas/text_input.h"
#include "engine/objects/transform.h"
#include "game/devtools/overlays/counters.h"
#include "game/devtools/traffic/traffic_log.h"
#include "game/ui/text/ui_text.h"

class TrafficPanel;

// A request, push or packet. A tap opens what was said.
class TrafficLine : public engine::Component, public engine::PointerClickHandler {
public:
    static void Describe(engine::TypeBuilder<TrafficLine>& type);

    void Show(std::shared_ptr<BaseDisplayedEntry> entry, TrafficPanel& panel);
    void OnPointerClick(engine::PointerEvent& event) override;

private:
    engine::Ref<UIText> m_time, m_caption, m_milliseconds, m_size;
    engine::Ref<TrafficPanel> m_panel;
    std::shared_ptr<BaseDisplayedEntry> m_entry;
};

// What passes between the game and its servers, the newest first, with a search; and buttons that disturb it.
class TrafficPanel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TrafficPanel>& type);

    static void Toggle();  // made when first asked for

    void ChoosePreset(int preset);         // a CloudDisruptor::DisruptionPreset
    void ChoosePresetForThis(int preset);  // for requests of the kind that is open
    void Open(BaseDisplayedEntry& entry);
    void CloseDetails();

    void OnUpdate() override;

private:
    static constexpr std::size_t c_mostLines = 60;

    std::vector<std::shared_ptr<BaseDisplayedEntry>> Found() const;
    void Refresh();

    engine::Ref<engine::TextInput> m_search;
    engine::Ref<engine::Transform> m_lineParent;
    engine::Ref<engine::SceneObject> m_lineTemplate;
    engine::Ref<engine::SceneObject> m_details, m_detailsPresets;
    engine::Ref<UIText> m_detailsText, m_disruption;

    std::string m_openRequest;  // its kind; empty for pushes and packets
    std::vector<engine::Ref<TrafficLine>> m_lines;
    QM::OnceASecond m_write;
    std::string m_shownSearch;
    int m_shownChanges = -1;
};
