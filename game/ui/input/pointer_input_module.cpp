/*
 * Decides which pointer input gets through. The shared state is one process-wide InputBlocking
 * record, with three sets of block holders and a list of tags, changed through the static methods
 * and by InputBlock, so it belongs to no module instance. Process consults the two sets that block
 * everything, MayClick the one that still lets drags through, and MayPress and ProcessDrag the
 * tags. The module also listens for messages that clear the whole record, or only the tags.
 */
#include "game/ui/input/pointer_input_module.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/base/process_state.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/event_system.h"
#include "engine/device/device.h"
#include "game/core/messages/messaging.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/input/button_handler.h"
#include "game/ui/text/tag.h"

namespace {

constexpr float c_referenceDpi = 160;  // at which the event system's drag threshold is meant
constexpr std::string_view c_endsOfLessons[] = {"OnInterruptFTUE", "OnReloadGame"};

class BlockSet {
public:
    // Dropping the source's earlier entry before adding keeps one entry per source, so a single
    // Set(false) ends a block that was asked for three times. Components that are gone are swept
    // out here too.
    void Set(bool blocks, const BlockSource& source) {
        std::erase_if(m_sources, [&](const BlockSource& held) { return held.IsGone() || held.IsSameAs(source); });
        if (blocks) m_sources.push_back(source);
    }
    // A gone component doesn't count even while its entry waits for the next Set to remove it; an
    // empty set blocks nothing.
    bool Blocks() const { return !std::ranges::all_of(m_sources, &BlockSource::IsGone); }
    void AddNamesTo(std::vector<std::string>& names) const {
        for (const BlockSource& source : m_sources) {
            if (!source.IsGone()) names.push_back(source.Name());
        }
    }

private:
    std::vector<BlockSource> m_sources;
};

struct InputBlocking {
    std::vector<std::string> tags;
    BlockSet all;
    BlockSet debugConsole;
    BlockSet allExceptDrag;
};

InputBlocking& Blocking() {
    return engine::ProcessState<InputBlocking>();
}

std::string WithCommas(const std::vector<std::string>& names) {
    std::string text;
    for (const std::string& name : names) text += (text.empty() ? "" : ", ") + name;
    return text;
}

// One that no lesson has opened: it asks about something else, and has to be answered first.
bool IsInForeignDialog(const engine::SceneObject& object) {
    const UIDialog* const dialog = object.GetComponentAbove<UIDialog>();
    // A listed tag that finds no object counts as outside the dialog. Once one listed tag lies
    // inside, the rest of the dialog stays barred as well.
    return dialog && std::ranges::none_of(Blocking().tags, [dialog](const std::string& name) {
               const UITag* const tag = UITag::Find(name);
               return tag && tag->sceneObject().IsBelow(dialog->sceneObject());
           });
}
bool PassesTagRestriction(const engine::SceneObject* object) {
    if (!PointerInputModule_QM::ShouldRestrictToTag()) return true;
    if (!object) return false;
    const std::vector<std::string>& listed = Blocking().tags;
    const auto isListed = [&](const UITag* tag) { return std::ranges::count(listed, tag->TagName()) != 0; };
    return std::ranges::any_of(object->GetComponentsAbove<UITag>(), isListed) || IsInForeignDialog(*object);
}

bool IsFadedOut(const engine::SceneObject* object) {
    // Exactly 0 only: an alpha of 0.01 still passes for visible.
    return object && engine::CanvasGroup::Over(*object).alpha == 0;
}

}  // namespace

// --- Who blocks

bool BlockSource::IsSameAs(const BlockSource& other) const {
    // Components compare by target id; the address decides only where the source on the left is no
    // component.
    if (m_component.TargetId() != 0) return m_component.TargetId() == other.m_component.TargetId();
    return m_address == other.m_address;
}

std::string BlockSource::Name() const {
    if (m_component) return std::string(m_component->Type().ShortName()) + " on " + m_component->Name();
    return m_reason.empty() ? "someone without a name" : m_reason;
}

InputBlock::InputBlock(std::string reason, Kind kind) {
    BlockSource source(this);
    source.m_reason = std::move(reason);
    (kind == Kind::All ? Blocking().all : Blocking().allExceptDrag).Set(true, source);
}

InputBlock::~InputBlock() {
    // The kind isn't kept, so both sets are asked; the one that never held this address loses
    // nothing by it.
    Blocking().all.Set(false, this);
    Blocking().allExceptDrag.Set(false, this);
}

// --- Blocks and restrictions

void PointerInputModule_QM::SetBlockAllInput(bool shouldBlock, const BlockSource& sourceObject) {
    Blocking().all.Set(shouldBlock, sourceObject);
}

void PointerInputModule_QM::SetBlockInputForDebugConsole(bool shouldBlock, const BlockSource& sourceObject) {
    // Kept apart from the other full block, so that a source lifting one leaves the other
    // standing.
    Blocking().debugConsole.Set(shouldBlock, sourceObject);
}

void PointerInputModule_QM::SetBlockAllInputExceptDrag(bool shouldBlock, const BlockSource& sourceObject) {
    Blocking().allExceptDrag.Set(shouldBlock, sourceObject);
}

bool PointerInputModule_QM::IsBlockingAllInput() {
    return Blocking().all.Blocks() || Blocking().debugConsole.Blocks();
}

bool PointerInputModule_QM::IsBlockingAllInputExceptDrag() {
    return Blocking().allExceptDrag.Blocks();
}

std::string PointerInputModule_QM::BlockedBy() {
    std::vector<std::string> names;
    for (const BlockSet* set : {&Blocking().all, &Blocking().debugConsole, &Blocking().allExceptDrag})
        set->AddNamesTo(names);
    return WithCommas(names);
}

void PointerInputModule_QM::RestrictInputToTag(std::string tag) {
    Blocking().tags.push_back(std::move(tag));
}

void PointerInputModule_QM::RemoveTagFromInputRestrictions(const std::string& tag) {
    std::vector<std::string>& tags = Blocking().tags;
    // Takes out one entry: a tag added twice needs two removals, and an unknown tag changes
    // nothing.
    if (const auto found = std::ranges::find(tags, tag); found != tags.end()) tags.erase(found);
}

void PointerInputModule_QM::ClearTagInputRestrictions() {
    Blocking().tags.clear();
}

bool PointerInputModule_QM::ShouldRestrictToTag() {
    // Only the first entry is tested: an empty tag ahead of "shop" switches the restriction off,
    // one behind it doesn't.
    return !Blocking().tags.empty() && !Blocking().tags.front().empty();
}

std::string PointerInputModule_QM::RestrictedTags() {
    return WithCommas(Blocking().tags);
}

bool PointerInputModule_QM::IsInputRestricted() {
    return ShouldRestrictToTag() || IsBlockingAllInput() || IsBlockingAllInputExceptDrag();
}

void PointerInputModule_QM::ResetAllInputBlocking() {
    // An InputBlock still alive stops blocking here, and its destructor later finds nothing to
    // remove.
    Blocking() = {};
}

// --- The module

void PointerInputModule_QM::Describe(engine::TypeBuilder<PointerInputModule_QM>& type) {
    type.Class<engine::InputModule>("PointerInputModule_QM");
    ENGINE_FIELDS(m_resetInputEvent);
}

void PointerInputModule_QM::OnCreated() {
    if (!m_resetInputEvent.empty()) m_listening.To(m_resetInputEvent, this, &PointerInputModule_QM::OnResetInput);
    for (const auto message : c_endsOfLessons) m_listening.To(message, this, &PointerInputModule_QM::OnLessonCutShort);
}

void PointerInputModule_QM::OnDestroyed() {
    m_listening.Stop();
}

// The step that would have lifted its restrictions never completes.
void PointerInputModule_QM::OnLessonCutShort() {
    ButtonHandler::ClearLimitations();
    ClearTagInputRestrictions();
}

void PointerInputModule_QM::OnStarted() {
    auto* const events = GetComponent<engine::EventSystem>();
    if (!events) return;
    const int pixels = events->PixelDragThreshold();
    // Keeps the threshold at about the same physical distance: 10 pixels at 320 dpi become 20.
    // Below the reference, or with a dpi of 0, the larger value wins and 10 stays 10.
    const float scaled = engine::Device::Current().dpi * static_cast<float>(pixels) / c_referenceDpi;
    events->SetPixelDragThreshold(std::max(pixels, static_cast<int>(std::nearbyint(scaled))));
}

void PointerInputModule_QM::Process() {
    // A block that excepts drags doesn't stop processing here; it takes effect through MayClick.
    if (IsBlockingAllInput()) return EndLiftedPresses();
    InputModule::Process();
}

bool PointerInputModule_QM::MayPress(const engine::SceneObject* pointed) const {
    return PassesTagRestriction(pointed) && !IsFadedOut(pointed);
}

void PointerInputModule_QM::ProcessDrag(engine::PointerEvent& pointer) {
    // Judged by the object being dragged, not by what lies under the finger. Under a restriction,
    // no dragged object means no drag.
    if (PassesTagRestriction(pointer.dragged.Get())) InputModule::ProcessDrag(pointer);
}
