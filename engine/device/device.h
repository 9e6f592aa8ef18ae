#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/math.h"
#include "engine/types/enum_table.h"

namespace engine {

// How the device reaches the network. Names and numbers go into messages.
enum class NetworkReachability { NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork };
const EnumTable& EnumTableOf(NetworkReachability);

// The language that the device is set to. Chinese alone says nothing about the script.
enum class DeviceLanguage {
    Unknown = 0,
    English = 1,
    French = 2,
    Italian = 3,
    German = 4,
    Spanish = 5,
    Chinese = 6,
    Portuguese = 7,
    Polish = 8,
    Russian = 9,
    Japanese = 10,
    Korean = 11,
    Turkish = 12,
    ChineseSimplified = 40,
    ChineseTraditional = 41,
};

enum class ScreenOrientation { Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, FaceUp, FaceDown };

struct PixelSize {
    int width = 0;
    int height = 0;
    bool operator==(const PixelSize&) const = default;
};

// What the device says about itself: read from the machine at first use, then whatever the window or a test writes.
struct Device {
    static Device& Current();

    std::string platform;  // "Linux", "Android", "iOS"
    std::string name;
    std::string model;
    std::string type;  // "Desktop", "Handheld"
    std::string operatingSystem;
    DeviceLanguage language = DeviceLanguage::English;
    std::string locale;  // "en_GB"
    bool developmentBuild = false;

    std::string processor;
    int processorCount = 1;
    int systemMemory = 0;  // megabytes

    std::string graphicsApi;
    std::string graphicsName;
    std::string graphicsVendor;
    std::string graphicsVersion;
    bool drawsInSoftware = false;  // there is no graphics card
    int graphicsMemory = 0;        // megabytes
    int shaderLevel = 0;
    int maxTextureSize = 0;
    int copyTextureSupport = 0;  // flags
    bool supportsComputeShaders = false;
    bool supportsMotionVectors = false;
    bool supports3DTextures = false;
    bool supports2DArrayTextures = false;

    // In pixels as they are drawn, which pointers count in too: see RenderSettings.
    int screenWidth = 1920;
    int screenHeight = 1080;
    std::optional<PixelSize> windowSize;  // what they are stretched over; unset: the same
    int refreshRate = 60;
    float dpi = 96;
    ScreenOrientation orientation = ScreenOrientation::LandscapeLeft;
    bool screenNeverSleeps = false;
    bool verticalSync = true;      // each frame waits for the display
    bool runsInBackground = true;  // while another window has the focus

    // What changes while the game runs is asked of the machine each time, until it is set here.
    std::optional<NetworkReachability> reachability;
    std::optional<std::uint64_t> reservedMemory;  // bytes

    PixelSize PhysicalSize() const { return windowSize.value_or(PixelSize{screenWidth, screenHeight}); }
    NetworkReachability Reachability() const;
    std::uint64_t ReservedMemory() const;  // all that this process holds
};

}  // namespace engine
