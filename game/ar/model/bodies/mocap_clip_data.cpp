/*
 * Edits the frames of a clip while it is recorded and turns them into JSON text and back. A
 * capture begins with one empty frame, and the editing calls change the last frame until another
 * is appended. Writing and reading name a bone's numbers through the same VisitNumbers, so the two
 * directions can't drift apart. Reading is all or nothing: frames are built aside and replace the
 * clip's own when the whole text has proved good. Saving a range copies it into a second clip and
 * writes that one as text.
 */
#include "game/ar/model/bodies/mocap_clip_data.h"

#include <algorithm>
#include <cmath>

#include "engine/content/text_asset.h"
#include "engine/device/data_folder.h"
#include "game/core/services/module_log.h"
#include "game/platform/model/sharing/share_sheet.h"
#include "services/json.h"

using services::Json;

void MocapClipData::Describe(engine::TypeBuilder<MocapClipData>& type) {
    type.Record("MocapClipData");
    ENGINE_FIELDS(m_allowedBoneMask, m_useBoneMask);
}

const MocapBoneEntry* MocapFrameEntry::GetBoneEntry(int boneIdx) const {
    // The pointer leads into the frame's own vector, so it's good until bones are added or the
    // frame is replaced.
    const auto found = std::ranges::find(m_boneUpdateData, boneIdx, &MocapBoneEntry::m_boneIndex);
    return found == m_boneUpdateData.end() ? nullptr : &*found;
}

// --- Recording

void MocapClipData::StartCapture() {
    // The earlier recording goes, and one empty frame takes its place. Without that frame
    // AddBoneDataToCurrentFrame and AddFrame would drop what they are given until CreateNewFrame
    // is called.
    m_mocapClipData.assign(1, {});
    m_currentState = State::Capturing;
}

void MocapClipData::AddBoneDataToCurrentFrame(const MocapBoneEntry& bone) {
    if (!m_mocapClipData.empty()) m_mocapClipData.back().m_boneUpdateData.push_back(bone);
}

void MocapClipData::AddFrame(const MocapFrameEntry& frame) {
    if (!m_mocapClipData.empty()) m_mocapClipData.back() = frame;
}

bool MocapClipData::DoesCurrentFrameHaveData() const {
    return !m_mocapClipData.empty() && !m_mocapClipData.back().m_boneUpdateData.empty();
}

// --- As a file

namespace {

// The numbers of a bone by their names in the file, in its order.
template <class Bone, class Visit>
void VisitNumbers(Bone& bone, const Visit& visit) {
    // Bone is const when ToJson writes and changeable when BoneFrom reads, so one list of names
    // serves both. A name changed here makes files written before unreadable, because BoneFrom
    // refuses a bone that lacks a number.
    visit("m_localposX", bone.m_localPos.x), visit("m_localposY", bone.m_localPos.y);
    visit("m_localposZ", bone.m_localPos.z);
    visit("m_localrotX", bone.m_localRot.x), visit("m_localrotY", bone.m_localRot.y);
    visit("m_localrotZ", bone.m_localRot.z), visit("m_localrotW", bone.m_localRot.w);
    visit("m_anchorposX", bone.m_anchorPos.x), visit("m_anchorposY", bone.m_anchorPos.y);
    visit("m_anchorposZ", bone.m_anchorPos.z);
    visit("m_anchorrotX", bone.m_anchorRot.x), visit("m_anchorrotY", bone.m_anchorRot.y);
    visit("m_anchorrotZ", bone.m_anchorRot.z), visit("m_anchorrotW", bone.m_anchorRot.w);
}

Json ToJson(const MocapBoneEntry& bone) {
    // The name is written as null and not read back; the index alone tells which bone it is.
    Json written = Json::Object({{"m_boneIndex", bone.m_boneIndex}, {"m_boneName", nullptr}});
    VisitNumbers(bone, [&](const char* name, float number) { written[name] = static_cast<double>(number); });
    written["m_tracked"] = bone.m_tracked;
    return written;
}

std::optional<MocapBoneEntry> BoneFrom(const Json& written) {
    MocapBoneEntry bone;
    bone.m_boneIndex = static_cast<int>(written.Get("m_boneIndex").AsInt(-1));
    bone.m_tracked = written.Get("m_tracked").AsBool();
    // An index that is missing or no integer spoils the bone, so the -1 above never gets out as a
    // real value. m_tracked has no part in this check.
    bool isSound = written.Get("m_boneIndex").IsInt();
    VisitNumbers(bone, [&](const char* name, float& number) {
        isSound &= written.Get(name).IsNumber();
        number = static_cast<float>(written.Get(name).AsDouble());
        // Checked after the narrowing, because a number such as 1e300 is finite as a double but
        // too large for a float.
        isSound &= std::isfinite(number);
    });
    return isSound ? std::optional(bone) : std::nullopt;
}

std::optional<MocapFrameEntry> FrameFrom(const Json& written) {
    if (!written.Get("m_boneUpdateData").IsArray()) return std::nullopt;
    MocapFrameEntry frame;
    for (const Json& item : written.Get("m_boneUpdateData").Items()) {
        const std::optional<MocapBoneEntry> bone = BoneFrom(item);
        // One bad bone spoils its frame, and through LoadData the whole clip, so no frame is taken
        // over with bones left out.
        if (!bone) return std::nullopt;
        frame.m_boneUpdateData.push_back(*bone);
    }
    return frame;
}

// A line for each value, so that people can read the file. None of its texts holds a bracket or a comma.
std::string Indented(const std::string& json) {
    // For example, [{"a":1}] opens to depth 1 and then 2, writes "a": 1 after four spaces, the
    // closing brace after two and the last bracket after none.
    std::string text;
    std::size_t depth = 0;
    const auto newLine = [&] { text += '\n' + std::string(2 * depth, ' '); };
    for (std::size_t i = 0; i < json.size(); ++i) {
        const char letter = json[i];
        const bool isEmpty = i + 1 < json.size() && (json.substr(i, 2) == "[]" || json.substr(i, 2) == "{}");
        if (isEmpty) {
            // The step past the closing bracket matters: if the loop met it, depth would go down
            // without having gone up, and at 0 it would wrap to a huge number.
            text += json.substr(i++, 2);
        } else if (letter == '[' || letter == '{') {
            text += letter;
            ++depth;
            newLine();
        } else if (letter == ']' || letter == '}') {
            // Lowered before the line is begun, so that the closing bracket stands under the line
            // that opened it.
            --depth;
            newLine();
            text += letter;
        } else {
            text += letter;
            if (letter == ',') newLine();
            if (letter == ':') text += ' ';
        }
    }
    return text;
}

}  // namespace

std::string MocapClipData::ToText() const {
    Json frames = Json::Array();
    for (const MocapFrameEntry& frame : m_mocapClipData) {
        Json bones = Json::Array();
        for (const MocapBoneEntry& bone : frame.m_boneUpdateData) bones.Add(ToJson(bone));
        frames.Add(Json::Object({{"m_boneUpdateData", std::move(bones)}}));
    }
    return Indented(frames.ToText());
}

void MocapClipData::LoadData(const std::string& data) {
    const std::optional<Json> written = Json::Parse(data);
    if (!written || !written->IsArray()) return;
    std::deque<MocapFrameEntry> frames;
    for (const Json& item : written->Items()) {
        const std::optional<MocapFrameEntry> frame = FrameFrom(item);
        if (!frame) return;
        frames.push_back(*frame);
    }
    // Reached only when each frame was read, so a failure above leaves the old frames untouched.
    m_mocapClipData = std::move(frames);
}

void MocapClipData::LoadDataFromFile(const std::string& name) {
    const auto* const file = name.empty() ? nullptr : engine::Resources::Load<engine::TextAsset>(name);
    if (file) LoadData(file->text);
}

namespace {

std::filesystem::path FileCalled(const std::string& name) {
    return engine::DataFolder::Path() / "cache" / name;
}

}  // namespace

void MocapClipData::SaveDataToFile(const std::string& fileName, int startFrame, int endFrame) const {
    const auto count = static_cast<int>(m_mocapClipData.size());
    const int first = std::clamp(startFrame, 0, count);
    // endFrame is included, hence the 1. Of 10 frames, 2 to 4 gives the range from 2 up to 5,
    // which is three frames; 2 to 50 ends at 10. An end before the start is raised to first and
    // gives an empty array.
    const int end = endFrame < 0 ? count : std::clamp(endFrame + 1, first, count);
    MocapClipData part;
    part.m_mocapClipData.assign(m_mocapClipData.begin() + first, m_mocapClipData.begin() + end);
    engine::WriteFileSafely(FileCalled(fileName), part.ToText());
}

void MocapClipData::ShareFile() const {
    // The name is the same for each share, and the file is written before the sheet opens, since
    // the sheet gets only its path.
    const std::filesystem::path file = FileCalled("mocapData.json");
    engine::WriteFileSafely(file, ToText());
    ShareSheet::Open({.title = "Cinder Fall", .subject = "Mocap Data Share", .text = "New mocap data", .file = file});
}

void MocapClipData::PrintData() const {
    QM::ModuleLog::Get("AR").Write("Print Data. Count: " + std::to_string(m_mocapClipData.size()));
}
