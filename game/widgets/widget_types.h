#pragma once

// Names the widgets' classes to the content, and those of the folders below.
void RegisterWidgetTypes();
