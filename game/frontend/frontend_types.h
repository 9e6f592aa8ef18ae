#pragma once

// Names the classes of the front end, and those below it, for content.
void RegisterFrontEndTypes();
