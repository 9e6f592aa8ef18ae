#pragma once

// Frees what can be made again, such as the pixels of pictures. No reference ends by it.
class UnusedAssetsUnloader {
public:
    static void RequestUnloadUnusedAssets();  // at the end of the frame; once, however many ask
    static bool IsUnloading();
};
