/*
 * Parses KEY=VALUE text into two lists and answers lookups by key. GetVar loads the resource when
 * no keys are present, and the named getters rest on it. GetData does not load anything, so its
 * text is empty until something else has.
 */
#include "online/TruskBuildInfo.h"

#include <algorithm>
#include <vector>

#include "platform/base/Log.h"
#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/input/Screen.h"
#include "platform/io/NumberText.h"
#include "platform/io/Text.h"
#include "platform/scene/Resources.h"

namespace {
// The value at an index belongs to the key at the same index, so both lists must grow together. A
// size of -1 means not read yet.
struct State {
    std::vector<std::string> keys;
    std::vector<std::string> values;
    std::string data;
    int _width = -1;
    int _height = -1;
};
PerRun<State> state;

int ReadSize(int& size, std::string_view key, float screenSize) {
    // GetVar gives an empty text for a missing key; if ToInt finds no number, the screen's size is
    // used and kept.
    if (size == -1) size = NumberText::ToInt(TruskBuildInfo::GetVar(key, {})).value_or(SaturatingCast<int>(screenSize));
    return size;
}
}  // namespace

void TruskBuildInfo::Initialize() {
    if (state->keys.empty()) Initialize(Resources::Text("BuildInfo").value_or(""));
}

void TruskBuildInfo::Initialize(std::string_view data) {
    // Copied first, because the lines below are views into this string.
    state->data = data;
    state->keys.clear();
    state->values.clear();
    const auto lines = Text::Split(state->data, '\n');
    for (std::string_view line : lines) {
        // Compares addresses, as two lines may have the same text. In "A=1\r\nB=2" the first line
        // loses its '\r', while the last is left as it is.
        const bool hasLineEnd = line.data() != lines.back().data();
        if (hasLineEnd && line.ends_with('\r')) line.remove_suffix(1);
        const auto parts = Text::Split(line, '=');
        state->keys.emplace_back(parts[0]);
        Log::Info("Trusk added key: " + state->keys.back());
        state->values.emplace_back(parts.size() > 1 ? parts[1] : "");
        if (parts.size() > 1) Log::Info("Trusk added value: " + state->values.back());
    }
}

std::string TruskBuildInfo::GetVar(std::string_view key, std::string_view defaultValue) {
    Initialize();
    const auto place = std::ranges::find(state->keys, key) - state->keys.begin();
    // For the lines "A=" and "A=5" the search stops at the first, finds it empty and answers the
    // default.
    const bool hasValue = place < std::ssize(state->keys) && !state->values[static_cast<std::size_t>(place)].empty();
    return hasValue ? state->values[static_cast<std::size_t>(place)] : std::string(defaultValue);
}

std::string TruskBuildInfo::GetDefine(std::string_view partialKey, std::string_view defaultValue) {
    // Needs a name of its own: the split parts point into it. With "DEBUG LANG_FR", asking for
    // "LANG_" gives "FR".
    const std::string defines = _pDefines();
    for (const std::string_view define : Text::Split(defines, ' ')) {
        if (define.find(partialKey) != define.npos) return std::string(define.substr(partialKey.size()));
    }
    return std::string(defaultValue);
}

const std::string& TruskBuildInfo::GetData() { return state->data; }

int TruskBuildInfo::_pWidth() { return ReadSize(state->_width, "WIDTH", Screen::Size().x); }
int TruskBuildInfo::_pHeight() { return ReadSize(state->_height, "HEIGHT", Screen::Size().y); }
bool TruskBuildInfo::_pSplitApk() { return Text::IsSameWord(Text::Trim(GetVar("SPLIT_APK", "false")), "true"); }
bool TruskBuildInfo::_pWantAab() { return Text::IsSameWord(_pExportFormat(), "aab"); }
bool TruskBuildInfo::_pWantBitcode() { return Text::IsSameWord(_pExportFormat(), "bitcode"); }
