#pragma once

#include <string>

class OfflineMatch;

// Prints length, peak and loudness of a score or WAV file below content/, or of each clip of a sound id. With a file,
// writes what was measured there.
int MeasureSound(const std::string& name, const std::string& outFile);

// Before a match's first frame: loads its sound, and writes all that is heard from now on to that file.
void BeginMix(OfflineMatch& match, const std::string& file);
// After a match whose mix was written to that file: closes and measures it, and lists the ids that nothing defined.
void ReportMix(const std::string& file);
