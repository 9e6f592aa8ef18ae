#pragma once

// Names the classes of the session and of the online providers, and those below them.
void RegisterOnlineProviderTypes();
