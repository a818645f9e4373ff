#include "tools/sound/Score.h"

#include "tools/sound/Wave.h"

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <fmt/format.h>
#include <stdexcept>

namespace {
constexpr Score::Instrument Instruments[] = {
    {"marimba", 0, 12, 48, 96, 5},        {"steel", 0, 114, 55, 91, 6},       {"ukulele", 8, 24, 60, 81, 4},
    {"guitar", 0, 24, 40, 76, 5},         {"bass", 0, 32, 28, 55, 4},         {"whistle", 0, 78, 60, 96, 9, true},
    {"ocarina", 0, 79, 60, 91, 9, true},  {"glockenspiel", 0, 9, 72, 108, 5}, {"kalimba", 0, 108, 55, 91, 5},
    {"trombone", 0, 57, 40, 72, 7, true}, {"kick", 128, 0, 36, 36, 2},        {"stick", 128, 0, 37, 37, 4},
    {"snare", 128, 0, 38, 38, 4},         {"claps", 128, 0, 39, 39, 5},       {"tambourine", 128, 0, 54, 54, 4},
    {"crash", 128, 0, 49, 49, 2},         {"bongo", 128, 0, 60, 60, 5},       {"lowbongo", 128, 0, 61, 61, 5},
    {"muteconga", 128, 0, 62, 62, 5},     {"conga", 128, 0, 63, 63, 5},       {"lowconga", 128, 0, 64, 64, 5},
    {"timbale", 128, 0, 65, 65, 4},       {"lowtimbale", 128, 0, 66, 66, 4},  {"cowbell", 128, 0, 56, 56, 4},
    {"agogo", 128, 0, 67, 67, 4},         {"lowagogo", 128, 0, 68, 68, 4},    {"cabasa", 128, 0, 69, 69, 4},
    {"shaker", 128, 0, 70, 70, 4},        {"tweet", 128, 0, 71, 71, 4},       {"guiro", 128, 0, 73, 73, 4},
    {"block", 128, 0, 76, 76, 3},         {"lowblock", 128, 0, 77, 77, 3},    {"triangle", 128, 0, 81, 81, 3},
    {"tom", 128, 0, 48, 48, 4},           {"lowtom", 128, 0, 45, 45, 4},
};
constexpr double BarBeats = 4;
constexpr double StrumGap = 0.013; // seconds from string to string
constexpr double RollGap = 0.068;  // seconds from stroke to stroke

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

// The dynamics that musicians write.
double Loudness(std::string_view mark) {
    constexpr std::string_view Marks[] = {"pp", "p", "mp", "mf", "f", "ff"};
    const auto found = std::find(std::begin(Marks), std::end(Marks), mark);
    if (found == std::end(Marks)) throw std::runtime_error(fmt::format("\"{}\" is not how loud one plays", mark));
    return 42 + 13 * static_cast<double>(found - std::begin(Marks));
}

struct Line {
    double From = 0, To = 0; // velocity
    std::vector<std::string> Bars;
};

struct Section {
    int Up = 0; // half tones
    std::vector<std::string> Chords;
    std::map<std::string, Line, std::less<>> Lines;
};

struct Step {
    double Start, Length; // beats from the start of its bar
    std::string_view Word;
};

// Shares some beats among the words of a bar. What goes on over the bar line comes with an empty word.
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

std::vector<Step> StepsOf(std::string_view bar) {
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

class Reader {
public:
    explicit Reader(Score& into) : score(into) {}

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
            tempo = Number(words[1]);
        else if (words[0] == "swing")
            swing = Number(words[1]) / 100;
        else if (words[0] == "up")
            Current().Up = static_cast<int>(Number(words[1]));
        else if (words[0] == "form")
            form.assign(words.begin() + 1, words.end());
        else if (words[0] == "band")
            ReadPlayer(words);
        else if (words[0] == "section")
            Begin(words);
        else
            throw std::runtime_error(fmt::format("\"{}\" means nothing here", words[0]));
    }

    void Perform() {
        for (const std::string& name : form) {
            const auto section = sections.find(name);
            if (section == sections.end()) throw std::runtime_error(fmt::format("there is no section {}", name));
            for (const std::string& bar : section->second.Chords) {
                for (const Step& step : StepsOf(bar)) {
                    Chord chord(step.Word);
                    chord.Root = (chord.Root + section->second.Up + 12) % 12;
                    chord.Bass = (chord.Bass + section->second.Up + 12) % 12;
                    chords.push_back({BarBeats * score.Bars + step.Start, chord});
                }
                ++score.Bars;
            }
        }
        if (chords.empty()) throw std::runtime_error("there is no music in it");
        score.Seconds = BarBeats * score.Bars * 60 / tempo;
        for (std::size_t number = 0; number < score.Band.size(); ++number) Perform(number);
        EndBeforeNext();
    }

private:
    struct ChordChange {
        double Start; // beats
        Chord Sounds;
    };

    Section& Current() {
        if (current.empty()) throw std::runtime_error("this belongs into a section");
        return sections[current];
    }

    void Begin(const std::vector<std::string_view>& words) {
        current = words[1];
        open = nullptr;
        Section& made = sections[current];
        if (words.size() == 4 && words[2] == "like") {
            const auto model = sections.find(words[3]);
            if (model == sections.end()) throw std::runtime_error(fmt::format("there is no section {}", words[3]));
            made = model->second;
        }
    }

    void ReadPlayer(const std::vector<std::string_view>& words) {
        const auto instrument = std::find_if(std::begin(Instruments), std::end(Instruments),
                                             [&](const auto& one) { return words.size() > 2 && one.Name == words[2]; });
        if (instrument == std::end(Instruments)) throw std::runtime_error("there is no such instrument");
        Score::Player made{.Name = std::string(words[1]), .Plays = instrument, .Low = instrument->Lowest};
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
        score.Band.push_back(made);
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
        if (std::none_of(score.Band.begin(), score.Band.end(), [&](const auto& one) { return one.Name == words[0]; }))
            throw std::runtime_error(fmt::format("nobody in the band is called {}", words[0]));
        Line& line = Current().Lines[std::string(words[0])];
        const std::string_view loud = words.size() > 1 ? words[1] : "mf";
        const std::size_t grows = loud.find('<');
        line.From = Loudness(loud.substr(0, grows));
        line.To = grows == loud.npos ? line.From : Loudness(loud.substr(grows + 1));
        return line;
    }

    const Chord& ChordAt(double beat) const {
        const double place = std::fmod(beat + 1e-6, BarBeats * score.Bars);
        auto next = std::find_if(chords.begin(), chords.end(), [&](const auto& one) { return one.Start > place; });
        return std::prev(next)->Sounds;
    }

    double SecondsAt(double beat) const {
        const double whole = std::floor(beat + 1e-9), part = beat - whole;
        const double swung = part < 0.5 ? part * 2 * swing : swing + (part - 0.5) * 2 * (1 - swing);
        return (whole + swung) * 60 / tempo;
    }

    // A key has to come up before it goes down again.
    void EndBeforeNext() {
        std::sort(score.Notes.begin(), score.Notes.end(),
                  [](const Score::Note& a, const Score::Note& b) { return a.Start < b.Start; });
        std::map<std::pair<std::size_t, int>, Score::Note*> before;
        for (Score::Note& note : score.Notes) {
            Score::Note*& same = before[{note.By, note.Key}];
            if (same) same->Length = std::clamp(note.Start - same->Start - 0.004, 0.001, same->Length);
            same = &note;
        }
    }

    // All that one player does, from the first bar to the last.
    void Perform(std::size_t number) {
        player = number;
        luck = Chance(static_cast<std::uint32_t>(977 * (number + 1)));
        last = 0;
        voicing.clear();
        struct Event {
            double Start, Length, Velocity;
            std::string_view Word;
            int Up;
            bool Begins; // a section
        };
        std::vector<Event> events;
        int bar = 0;
        for (const std::string& name : form) {
            const Section& section = sections.find(name)->second;
            const auto line = section.Lines.find(score.Band[number].Name);
            const int length = static_cast<int>(section.Chords.size());
            for (int inside = 0; inside < length && line != section.Lines.end(); ++inside) {
                const auto& bars = line->second.Bars;
                for (const Step& step : StepsOf(bars[static_cast<std::size_t>(inside) % bars.size()])) {
                    const double share = (inside + step.Start / BarBeats) / length;
                    if (step.Word.empty()) { // goes on from the bar before
                        if (!events.empty()) events.back().Length += step.Length;
                    } else {
                        events.push_back({BarBeats * (bar + inside) + step.Start, step.Length,
                                          line->second.From + (line->second.To - line->second.From) * share, step.Word,
                                          section.Up, inside == 0 && step.Start == 0});
                    }
                }
            }
            bar += length;
        }
        for (const Event& event : events) {
            if (event.Begins) last = 0;
            if (event.Word != ".") Play(event.Start, event.Length, event.Velocity, event.Word, event.Up);
        }
    }

    int NoteOf(std::string_view word, int up) {
        constexpr std::string_view Letters = "cdefgab";
        constexpr int Keys[] = {0, 2, 4, 5, 7, 9, 11};
        const std::size_t letter = Letters.find(word[0]);
        if (letter == Letters.npos) throw std::runtime_error(fmt::format("\"{}\" is no note", word));
        word.remove_prefix(1);
        int bent = 0;
        for (; word.starts_with('#') || word.starts_with('b'); word.remove_prefix(1)) bent += word[0] == '#' ? 1 : -1;
        int step = static_cast<int>(letter); // of the white keys
        if (!word.empty())
            step += 7 * (static_cast<int>(Number(word)) + 1);
        else if (last == 0)
            throw std::runtime_error("the first note of a line needs its octave");
        else
            while (step < last - 3) step += 7;
        last = step;
        return 12 * (step / 7) + Keys[step % 7] + bent + up;
    }

    void Play(double start, double length, double velocity, std::string_view word, int up) {
        const Score::Player& who = score.Band[player];
        bool rolls = false, slides = false;
        int octave = 0;
        for (; word.size() > 1; word.remove_suffix(1)) {
            const char mark = word.back();
            if (mark == '!')
                velocity += 18;
            else if (mark == '?')
                velocity -= 20;
            else if (mark == '*')
                rolls = true;
            else if (mark == '/')
                slides = true;
            else if (mark == ',')
                --octave;
            else if (mark == '\'')
                ++octave;
            else
                break;
        }
        // The first beat weighs most, what lies between the beats least.
        const double beat = std::fmod(start, BarBeats);
        velocity += beat == 0 ? 6 : beat == 2 ? 3 : beat == std::floor(beat) ? 0 : -5;

        const double from = SecondsAt(start), until = SecondsAt(start + length);
        const Chord& chord = ChordAt(start);
        const auto add = [&](int key, double later, double lasts, double loud) {
            if (key < who.Plays->Lowest || key > who.Plays->Highest)
                throw std::runtime_error(fmt::format("{} has no key {} (bar {})", who.Name, key, start / BarBeats + 1));
            score.Notes.push_back({from + later + (who.Late + who.Plays->Loose * luck.Bell() * 0.6) / 1000,
                                   std::max(lasts, 0.03), player, key,
                                   std::clamp(static_cast<int>(std::lround(loud + 5 * luck.Bell())), 1, 127), slides});
        };
        const auto chordKeys = [&] { return voicing = Harmony::Voicing(chord, who.Low, who.Low + 19, voicing); };
        const auto stepKey = [&](int pitch) { return who.Low + ((pitch - who.Low) % 12 + 12) % 12 + 12 * octave; };
        const double lasts = (until - from) * 0.96;

        if (who.Plays->Bank == 128 && word == "x") {
            if (!rolls) return add(who.Plays->Lowest, 0, 0.1, velocity);
            for (double later = 0; later < until - from - RollGap / 2; later += RollGap)
                add(who.Plays->Lowest, later, 0.05, velocity - 14 + 14 * later / (until - from));
        } else if (word == "D" || word == "U" || word == "X") {
            auto strings = Harmony::Ukulele(chord);
            if (word == "U") std::reverse(strings.begin(), strings.end());
            for (std::size_t string = 0; string < (word == "U" ? 3 : 4); ++string)
                add(strings[string], StrumGap * static_cast<double>(string), word == "X" ? 0.035 : lasts,
                    velocity
                        - (word == "D"   ? 0
                           : word == "U" ? 10
                                         : 16)
                        + 2.0 * static_cast<double>(string));
        } else if (word == "C") {
            for (const int key : chordKeys()) add(key, 0, lasts, velocity);
        } else {
            int key = 0;
            if (word == "L" || word == "M" || word == "T") {
                const auto keys = chordKeys();
                key = (word == "L" ? keys.front() : word == "T" ? keys.back() : keys[keys.size() / 2]) + 12 * octave;
            } else if (word == "<" || word == ">") {
                key = stepKey(ChordAt(start + length).Bass) + (word == "<" ? -1 : 1);
                if (key < who.Plays->Lowest) key += 12;
            } else if (word[0] >= '1' && word[0] <= '8') {
                key = stepKey(chord.Bass) + chord.Degree(word[0] - '0');
            } else {
                key = NoteOf(word, up);
            }
            if (!rolls) return add(key, 0, lasts, velocity);
            const double span = until - from;
            for (double later = 0; later < span - RollGap / 2; later += RollGap)
                add(key, later, 0.3, velocity - 20 - 10 * std::sin(3.14159 * later / span));
        }
    }

    Score& score;
    double tempo = 120, swing = 0.5;
    std::vector<std::string> form;
    std::map<std::string, Section, std::less<>> sections;
    std::string current;
    std::vector<std::string>* open = nullptr; // bars that the next line may go on with
    std::vector<ChordChange> chords;

    // Of the player whose turn it is.
    std::size_t player = 0;
    Chance luck{0};
    int last = 0; // white key
    std::vector<int> voicing;
};
} // namespace

Score::Score(std::string_view text) {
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
    reader.Perform();
}
