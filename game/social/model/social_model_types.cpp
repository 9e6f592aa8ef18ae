#include "game/social/model/social_model_types.h"

void RegisterSocialModelTypes() {}
