#pragma once

#include "game/core/messages/listening.h"
#include "game/ui/text/data_binding.h"

// The way to the ladder, with a mark while a reward waits there.
class TierProgressionButton : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<TierProgressionButton>& type);

    void OpenScreen();

    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    void Refresh() { RefreshBindings(); }

    QM::Listening m_listening;
};
