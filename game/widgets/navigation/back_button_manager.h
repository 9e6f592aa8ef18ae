#pragma once

#include <string>

#include "engine/types/type_info.h"
#include "game/core/services/singleton.h"

// Gives the back key one meaning: it closes the dialog where that may be, or else asks the screen to go back.
class BackButtonManager : public QM::Singleton<BackButtonManager> {
public:
    static void Describe(engine::TypeBuilder<BackButtonManager>& type);

    void OnCreated() override { OnAwake(this); }
    void OnUpdate() override;

private:
    std::string m_audioOnBack = "UI_Back";
};
