#pragma once

// The classes of the scene "Gallery", which shows every piece of the skin at work.
void RegisterGalleryTypes();
