#pragma once

#include <string>
#include <type_traits>

#include "engine/canvas/input_module.h"
#include "game/core/messages/listening.h"

// Whoever holds a block of input: any address. The block of a component ends with that component.
class BlockSource {
public:
    template <class T>
    BlockSource(const T* source) : m_address(source) {
        if constexpr (std::is_polymorphic_v<T>) m_component = dynamic_cast<const engine::Component*>(source);
    }

    bool IsGone() const { return m_component.TargetId() != 0 && !m_component; }
    bool IsSameAs(const BlockSource& other) const;
    std::string Name() const;

private:
    friend class InputBlock;

    const void* m_address;
    engine::Ref<const engine::Component> m_component;
    std::string m_reason;
};

// The game's one input module. It reads the first finger only, keeps presses from what can't be seen, and obeys the
// blocks and restrictions, which outlast scenes and modules.
class PointerInputModule_QM : public engine::InputModule {
public:
    static void Describe(engine::TypeBuilder<PointerInputModule_QM>& type);

    // --- Blocks. A source counts once, however often it asks. InputBlock gives its own back on every path.
    static void SetBlockAllInput(bool shouldBlock, const BlockSource& sourceObject);
    static void SetBlockInputForDebugConsole(bool shouldBlock, const BlockSource& sourceObject);
    static void SetBlockAllInputExceptDrag(bool shouldBlock, const BlockSource& sourceObject);  // no clicks
    static bool IsBlockingAllInput();
    static bool IsBlockingAllInputExceptDrag();
    static std::string BlockedBy();  // the holders' names, for whoever wonders why nothing answers

    // --- Presses and drags only on and below objects with these tags (UITag), and in dialogs that hold none of them
    static void RestrictInputToTag(std::string tag);
    static void RemoveTagFromInputRestrictions(const std::string& tag);  // once
    static void ClearTagInputRestrictions();
    static bool ShouldRestrictToTag();  // not while the first tag is empty
    static std::string RestrictedTags();

    static bool IsInputRestricted();  // in any of these ways: features that act by themselves wait then
    static void ResetAllInputBlocking();

    void Process() override;
    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override;

protected:
    bool Reads(const engine::Touch& touch) const override { return !touch.indirect && touch.fingerId == 0; }
    bool MayPress(const engine::SceneObject* pointed) const override;
    bool MayClick() const override { return !IsBlockingAllInputExceptDrag(); }
    void ProcessDrag(engine::PointerEvent& pointer) override;

private:
    void OnResetInput() { ResetAllInputBlocking(); }
    void OnLessonCutShort();

    std::string m_resetInputEvent = "OnReloadGame";  // the message that ends all blocks; may be empty
    QM::Listening m_listening;
};

// Blocks input for as long as it lives.
//
//     const InputBlock block("the chest is opening");
//     co_await ShowRewards();
class InputBlock {
public:
    enum class Kind { All, AllExceptDrag };

    explicit InputBlock(std::string reason, Kind kind = Kind::All);
    ~InputBlock();
    InputBlock(const InputBlock&) = delete;
    InputBlock& operator=(const InputBlock&) = delete;
};
