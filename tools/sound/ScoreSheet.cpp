#include "tools/sound/ScoreSheet.h"

#include <algorithm>
#include <charconv>
#include <fmt/format.h>
#include <stdexcept>

namespace {
using Line = ScoreSheet::Line;
using Section = ScoreSheet::Section;
using Step = ScoreSheet::Step;

std::vector<std::string_view> Words(std::string_view text) {
    std::vector<std::string_view> words;
    while (true) {
        text.remove_prefix(std::min(text.find_first_not_of(" \t\r"), text.size()));
        if (text.empty()) return words;
        const std::size_t end = std::min(text.find_first_of(" \t\r"), text.size());
        words.push_back(text.substr(0, end));
        text.remove_prefix(end);
    }
}

double Number(std::string_view text) {
    double number = 0;
    if (std::from_chars(text.data(), text.data() + text.size(), number).ptr != text.data() + text.size())
        throw std::runtime_error(fmt::format("\"{}\" is no number", text));
    return number;
}

// The velocity for a dynamic mark such as "mf".
double Loudness(std::string_view mark) {
    constexpr std::string_view Marks[] = {"pp", "p", "mp", "mf", "f", "ff"};
    const auto found = std::find(std::begin(Marks), std::end(Marks), mark);
    if (found == std::end(Marks)) throw std::runtime_error(fmt::format("\"{}\" is not how loud one plays", mark));
    return 42 + 13 * static_cast<double>(found - std::begin(Marks));
}

// Divides some beats evenly among the words of a bar. A note that continues from the previous bar gets an empty word.
void Share(std::vector<std::string_view>::const_iterator& word, std::vector<std::string_view>::const_iterator end,
           double start, double length, std::vector<Step>& steps) {
    std::size_t count = 0;
    int depth = 0;
    for (auto ahead = word; ahead != end && depth >= 0; ++ahead) {
        if (*ahead == "]")
            --depth;
        else
            count += depth == 0;
        depth += *ahead == "[";
    }
    for (std::size_t step = 0; step < count; ++step) {
        const double share = length / static_cast<double>(count), at = start + share * static_cast<double>(step);
        const std::string_view now = *word++;
        if (now == "[") {
            Share(word, end, at, share, steps);
            if (word == end) throw std::runtime_error("\"[\" without \"]\"");
            ++word;
        } else if (now == "-" && !steps.empty()) {
            steps.back().Length += share;
        } else {
            steps.push_back({at, share, now == "-" ? "" : now});
        }
    }
}

// Reads a score line by line.
class Reader {
public:
    explicit Reader(ScoreSheet& into) : sheet(into) {}

    void Read(std::string_view line) {
        const std::size_t bar = line.find('|');
        const auto words = Words(line.substr(0, bar));
        if (bar != line.npos)
            ReadBars(words, line.substr(bar));
        else if (words.empty())
            return;
        else if (words.size() < 2)
            throw std::runtime_error(fmt::format("\"{}\" says too little", words[0]));
        else if (words[0] == "tempo")
            sheet.Tempo = Number(words[1]);
        else if (words[0] == "swing")
            sheet.Swing = Number(words[1]) / 100;
        else if (words[0] == "up")
            Current().Up = static_cast<int>(Number(words[1]));
        else if (words[0] == "form")
            sheet.Form.assign(words.begin() + 1, words.end());
        else if (words[0] == "band")
            ReadPlayer(words);
        else if (words[0] == "section")
            Begin(words);
        else
            throw std::runtime_error(fmt::format("\"{}\" means nothing here", words[0]));
    }

private:
    Section& Current() {
        if (current.empty()) throw std::runtime_error("this belongs into a section");
        return sheet.Sections[current];
    }

    void Begin(const std::vector<std::string_view>& words) {
        current = words[1];
        open = nullptr;
        Section& made = sheet.Sections[current];
        if (words.size() == 4 && words[2] == "like") made = sheet.SectionNamed(std::string(words[3]));
    }

    void ReadPlayer(const std::vector<std::string_view>& words) {
        if (words.size() < 3) throw std::runtime_error("who plays what?");
        const Instrument& instrument = Instrument::Named(words[2]);
        Player made{.Name = std::string(words[1]), .Plays = &instrument, .Low = instrument.Lowest};
        for (std::size_t word = 3; word < words.size(); ++word) {
            const std::size_t sign = std::min(words[word].find('='), words[word].size() - 1);
            const std::string_view name = words[word].substr(0, sign);
            const double value = Number(words[word].substr(sign + 1));
            if (name == "volume")
                made.Volume = value;
            else if (name == "pan")
                made.Pan = value;
            else if (name == "room")
                made.Room = value;
            else if (name == "late")
                made.Late = value;
            else if (name == "low")
                made.Low = static_cast<int>(value);
            else
                throw std::runtime_error(fmt::format("a player has no \"{}\"", name));
        }
        sheet.Band.push_back(made);
    }

    void ReadBars(const std::vector<std::string_view>& words, std::string_view text) {
        if (words.empty() && !open) throw std::runtime_error("nobody plays these bars");
        if (!words.empty()) open = words[0] == "chords" ? &Current().Chords : &OpenLine(words).Bars;
        if (!words.empty()) open->clear();
        while (true) {
            text.remove_prefix(1);
            const std::size_t end = text.find('|');
            if (end == text.npos) break;
            const std::string_view bar = text.substr(0, end);
            const auto inside = Words(bar);
            open->emplace_back(inside.size() == 1 && inside[0] == "%" && !open->empty() ? open->back() : bar);
            text.remove_prefix(end);
        }
        if (open->empty() || !Words(text).empty()) throw std::runtime_error("a bar lacks its \"|\"");
    }

    Line& OpenLine(const std::vector<std::string_view>& words) {
        if (std::none_of(sheet.Band.begin(), sheet.Band.end(), [&](const auto& one) { return one.Name == words[0]; }))
            throw std::runtime_error(fmt::format("nobody in the band is called {}", words[0]));
        Line& line = Current().Lines[std::string(words[0])];
        const std::string_view loud = words.size() > 1 ? words[1] : "mf";
        const std::size_t grows = loud.find('<');
        line.From = Loudness(loud.substr(0, grows));
        line.To = grows == loud.npos ? line.From : Loudness(loud.substr(grows + 1));
        return line;
    }

    ScoreSheet& sheet;
    std::string current;                      // name of the current section
    std::vector<std::string>* open = nullptr; // bars that a continuation line is added to
};
} // namespace

std::vector<Step> ScoreSheet::StepsOf(std::string_view bar) {
    std::vector<std::string_view> words;
    for (std::string_view word : Words(bar)) {
        for (std::size_t bracket; (bracket = word.find_first_of("[]")) != word.npos; word.remove_prefix(bracket + 1)) {
            if (bracket > 0) words.push_back(word.substr(0, bracket));
            words.push_back(word.substr(bracket, 1));
        }
        if (!word.empty()) words.push_back(word);
    }
    std::vector<Step> steps;
    auto word = words.cbegin();
    Share(word, words.cend(), 0, BarBeats, steps);
    if (word != words.cend()) throw std::runtime_error("\"]\" without \"[\"");
    return steps;
}

const Section& ScoreSheet::SectionNamed(const std::string& name) const {
    const auto found = Sections.find(name);
    if (found == Sections.end()) throw std::runtime_error(fmt::format("there is no section {}", name));
    return found->second;
}

ScoreSheet::ScoreSheet(std::string_view text) {
    Reader reader(*this);
    int number = 0;
    while (!text.empty()) {
        const std::size_t end = std::min(text.find('\n'), text.size());
        std::string_view line = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        ++number;
        line = line.substr(0, line.starts_with('#') ? 0 : line.find(" # "));
        try {
            reader.Read(line);
        } catch (const std::exception& error) {
            throw std::runtime_error(fmt::format("line {}: {}", number, error.what()));
        }
    }
}
