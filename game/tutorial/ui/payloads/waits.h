#pragma once

class TutorialsManager;
class TutorialStep;

// Payloads that take a while: each runs over many frames, and ends with its set at the latest.

// Drags a hand from that card to a place in the arena, until the player plays one: any will do.
void HighlightUnitAndWaitForPlayer(TutorialsManager& manager, TutorialStep& step);
// Puts cards into the deck as soon as they are owned, and has it saved.
void AutoEquipNewCards(TutorialsManager& manager, TutorialStep& step);
void WaitForVictoryChestAnimation(TutorialsManager& manager, TutorialStep& step);
void WaitForRewardRevealConclusion(TutorialsManager& manager, TutorialStep& step);
