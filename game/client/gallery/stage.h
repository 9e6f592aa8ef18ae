#pragma once

#include <string>

#include "game/core/text/languages.h"

// Shows any scene or template of the interface by itself: under the root, before the night sky, with dialogs running.
class UIStage {
public:
    static void Open(QM::Language language, int screenWidth, int screenHeight);  // once, in a started client process
    static void Show(const std::string& name);  // a scene's name or a template's path; raises an error for others
    static void Settle();                       // runs frames until what has begun to come in has arrived
};
