#pragma once

// The player's tower in whole numbers. A stat that it lacks is 0.
struct TowerFigures {
    static TowerFigures AtLevel(int playerLevel);

    int health = 0;
    int damage = 0;
};
