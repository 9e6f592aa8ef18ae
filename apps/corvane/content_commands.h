#pragma once

// Lists what is wrong with the content; 1 when anything is.
int CheckContent();

int WriteArenas();
