#pragma once

// Names the classes of the match flow, for content and code that looks for them.
void RegisterMatchTypes();
