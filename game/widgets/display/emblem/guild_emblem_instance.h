#pragma once

#include <string>

// One emblem: a shield with its pattern, sigil and hues, which a text such as "V1:020A00101F00" holds.
class GuildEmblemInstance {
public:
    GuildEmblemInstance() { Randomize(); }
    explicit GuildEmblemInstance(const std::string& emblemDef) { DecodeFromString(emblemDef); }

    void Randomize();
    void DecodeFromString(const std::string& emblemDef);  // anything but a code reads as empty
    std::string EncodeToString() const;

    bool IsEmpty() const;  // of a player without a guild

private:
    std::string m_code;
};
