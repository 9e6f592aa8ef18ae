#pragma once

// How far the loading of a match has come; each client tells its opponent.
enum class LoadingProgress {
    Init,
    Started,
    UnitsDone,
    AudioControllerDone,
    MusicDone,
    WaitForAudioDone,
    ArenaDone,
    InitDone,
    GameplayDone,
    UIDone,
    Count,
};
