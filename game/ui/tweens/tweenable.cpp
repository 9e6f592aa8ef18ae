/*
 * Describes to the engine the directions and the operations that single tweeners and groups share.
 */
#include "game/ui/tweens/tweenable.h"

const engine::EnumTable& EnumTableOf(ITweenable::Direction) {
    static constexpr engine::EnumMember members[] = {{"Forward", 0}, {"Reverse", 1}};
    static constexpr engine::EnumTable table{"ITweenable.Direction", members};
    return table;
}

void Tweenable_Base::Describe(engine::TypeBuilder<Tweenable_Base>& type) {
    type.Class<QM::CachedComponent>("Tweenable_Base");
    // These point to virtual methods, so a call by name reaches the tweener's or the group's own
    // version. PlayOrSkip is not among them.
    type.Operation("Play", &Tweenable_Base::Play);
    type.Operation("PlayReverse", &Tweenable_Base::PlayReverse);
    type.Operation("Skip", &Tweenable_Base::Skip);
    type.Operation("SkipReverse", &Tweenable_Base::SkipReverse);
    type.Operation("Reset", &Tweenable_Base::Reset);
    type.Operation("Toggle", &Tweenable_Base::Toggle);
    type.Operation("SetDelay", &Tweenable_Base::SetDelay);
}
