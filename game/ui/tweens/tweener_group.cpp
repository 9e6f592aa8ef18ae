/*
 * Passes each operation on to a list of tweeners, skipping missing ones, and reads their state
 * back as one. TweenerGroup is a component: it remembers that a play was asked for, and its update
 * reports the end once no member is tweening. UITweenGroup is a plain record with the same
 * operations but no update, so its owner must ask IsTweening to learn of an end.
 */
#include "game/ui/tweens/tweener_group.h"

#include <algorithm>

namespace {

using GroupMembers = std::vector<engine::Ref<Tweener>>;

// Takes a copy of the list: a member that finishes at once runs its callback, which may do anything to the group.
template <class... Arguments>
void TellEach(GroupMembers members, void (Tweener::*operation)(Arguments...), Arguments... arguments) {
    for (const auto& member : members) {
        // Tested right before each call, because the callback of an earlier member may have
        // destroyed this one.
        if (member) (*member.*operation)(arguments...);
    }
}

const Tweener* FirstTweening(const GroupMembers& members) {
    const auto found = std::ranges::find_if(members, [](const auto& member) { return member && member->IsTweening(); });
    return found == members.end() ? nullptr : found->Get();
}

float SumOver(const GroupMembers& members, float (Tweener::*read)() const) {
    float sum = 0;
    // A missing member adds 0.
    for (const auto& member : members) sum += member ? (*member.*read)() : 0;
    return sum;
}

}  // namespace

void TweenerGroup::Describe(engine::TypeBuilder<TweenerGroup>& type) {
    type.Class<Tweenable_Base>("TweenerGroup");
    ENGINE_FIELDS(Tweeners);
}

void TweenerGroup::Play(Direction direction) {
    // Set before the members are told: one that finishes at once may reset the group in its
    // callback, and setting the flag afterwards would undo that.
    m_tweenersArePlaying = true;
    TellEach(Tweeners, &Tweener::Play, direction);
}

void TweenerGroup::PlayOrSkip(bool forwards, bool immediate) {
    // An immediate change counts as no play, so OnAllTweensFinish stays silent.
    m_tweenersArePlaying = !immediate;
    TellEach(Tweeners, &Tweener::PlayOrSkip, forwards, immediate);
}

void TweenerGroup::Skip(Direction direction) {
    m_tweenersArePlaying = false;
    TellEach(Tweeners, &Tweener::Skip, direction);
}

void TweenerGroup::Reset() {
    m_tweenersArePlaying = false;
    TellEach(Tweeners, &Tweener::Reset);
}

void TweenerGroup::Toggle() {
    // Each member decides by its own value, and one in between ignores the call. If none ends up
    // tweening, the next update still reports an end.
    m_tweenersArePlaying = true;
    TellEach(Tweeners, &Tweener::Toggle);
}

void TweenerGroup::SetDelay(float delay) {
    TellEach(Tweeners, &Tweener::SetDelay, delay);
}

bool TweenerGroup::IsTweening() const {
    return FirstTweening(Tweeners) != nullptr;
}

float TweenerGroup::GetRate() const {
    const Tweener* const first = FirstTweening(Tweeners);
    return first ? first->GetRate() : 0;
}

float TweenerGroup::GetTweenValue() const {
    // Only members that exist count: values of 1 and 0.5 beside a missing one average 0.75. A
    // count of 0 returns early to avoid dividing by it.
    const auto count = std::ranges::count_if(Tweeners, [](const auto& member) { return static_cast<bool>(member); });
    return count == 0 ? 0 : SumOver(Tweeners, &Tweener::GetTweenValue) / static_cast<float>(count);
}

float TweenerGroup::GetInternalTime() const {
    return SumOver(Tweeners, &Tweener::GetInternalTime);
}

void TweenerGroup::OnUpdate() {
    // The end is noticed here and not in a member's callback, so it comes once, however many
    // members finish together. An empty group that is played ends at its next update.
    if (!m_tweenersArePlaying || IsTweening()) return;
    m_tweenersArePlaying = false;  // first: a callback that plays the group again is to hear of that end, too
    // A copy is called, so the callback may replace itself.
    if (const auto callback = OnAllTweensFinish) callback();
}

// --- Without a component

void UITweenGroup::Describe(engine::TypeBuilder<UITweenGroup>& type) {
    type.Record("UITweenGroup");
    ENGINE_FIELDS(Tweeners);
}

void UITweenGroup::Play(Direction direction) {
    TellEach(Tweeners, &Tweener::Play, direction);
}

void UITweenGroup::PlayOrSkip(bool forwards, bool immediate) {
    TellEach(Tweeners, &Tweener::PlayOrSkip, forwards, immediate);
}

void UITweenGroup::Skip(Direction direction) {
    TellEach(Tweeners, &Tweener::Skip, direction);
}

void UITweenGroup::Reset() {
    TellEach(Tweeners, &Tweener::Reset);
}

void UITweenGroup::Toggle() {
    TellEach(Tweeners, &Tweener::Toggle);
}

void UITweenGroup::SetDelay(float delay) {
    TellEach(Tweeners, &Tweener::SetDelay, delay);
}

bool UITweenGroup::IsTweening() const {
    return FirstTweening(Tweeners) != nullptr;
}

float UITweenGroup::GetRate() const {
    // Reads the first entry alone, even if only a later one is moving, whereas TweenerGroup looks
    // for the first that is tweening. An empty list or a missing first entry gives 0.
    return !Tweeners.empty() && Tweeners.front() ? Tweeners.front()->GetRate() : 0;
}
