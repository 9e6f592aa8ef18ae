#pragma once

// Names the classes of this folder, so that content can use them.
void RegisterAccountTypes();
