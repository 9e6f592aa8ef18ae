#pragma once

// Names the classes of this folder, and of the bundles below it, for content.
void RegisterDownloadTypes();

// Tells the interface and the catalogue about bundles, until a reset of the process.
void HandInBundles();
