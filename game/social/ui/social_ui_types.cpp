#include "game/social/ui/social_ui_types.h"

void RegisterSocialUITypes() {}
