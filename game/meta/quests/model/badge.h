#pragma once

// Has the tab of the quests' page count anew what can be claimed, once that page is loaded.
void RefreshQuestsBadge();
