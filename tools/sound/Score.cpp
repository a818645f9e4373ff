#include "tools/sound/Score.h"

#include "tools/sound/Harmony.h"
#include "tools/sound/ScoreSheet.h"
#include "tools/sound/Wave.h"

#include <charconv>
#include <cmath>
#include <fmt/format.h>
#include <map>
#include <stdexcept>

namespace {
constexpr double BarBeats = ScoreSheet::BarBeats;
constexpr double StrumGap = 0.013; // seconds from string to string
constexpr double RollGap = 0.068;  // seconds from stroke to stroke
constexpr int ChordRange = 19;     // half tones

// The chords of the whole piece, and the times of its beats.
class Course {
public:
    explicit Course(const ScoreSheet& given) : sheet(given) {
        for (const std::string& name : sheet.Form) {
            const ScoreSheet::Section& section = sheet.SectionNamed(name);
            for (const std::string& bar : section.Chords) {
                for (const ScoreSheet::Step& step : ScoreSheet::StepsOf(bar)) {
                    Chord chord(step.Word);
                    chord.Root = (chord.Root + section.Up + 12) % 12;
                    chord.Bass = (chord.Bass + section.Up + 12) % 12;
                    chords.emplace(BarBeats * Bars + step.Start, chord);
                }
                ++Bars;
            }
        }
        if (chords.empty()) throw std::runtime_error("there is no music in it");
    }

    int Bars = 0;

    const Chord& ChordAt(double beat) const { // the piece loops
        return std::prev(chords.upper_bound(std::fmod(beat + 1e-6, BarBeats * Bars)))->second;
    }
    double SecondsAt(double beat) const {
        const double whole = std::floor(beat + 1e-9), part = beat - whole, swing = sheet.Swing;
        const double swung = part < 0.5 ? part * 2 * swing : swing + (part - 0.5) * 2 * (1 - swing);
        return (whole + swung) * 60 / sheet.Tempo;
    }

private:
    const ScoreSheet& sheet;
    std::map<double, Chord> chords; // by their first beat
};

// The marks after a step, such as "!" for loud.
struct Marks {
    double Louder = 0;
    int Octave = 0;
    bool Rolls = false, Slides = false;

    explicit Marks(std::string_view& word) {
        for (; word.size() > 1; word.remove_suffix(1)) {
            switch (word.back()) {
            case '!':
                Louder += 18;
                break;
            case '?':
                Louder -= 20;
                break;
            case '*':
                Rolls = true;
                break;
            case '/':
                Slides = true;
                break;
            case ',':
                --Octave;
                break;
            case '\'':
                ++Octave;
                break;
            default:
                return;
            }
        }
    }
};

// Plays one player's part, from the first bar to the last.
class Performer {
public:
    Performer(Score& into, const Course& follows, std::size_t index)
        : score(into),
          course(follows),
          number(index),
          who(into.Band[index]),
          luck(static_cast<std::uint32_t>(977 * (index + 1))) {}

    void Play(const ScoreSheet& sheet) {
        int begun = 0; // number of bars before the current section
        for (const std::string& name : sheet.Form) {
            const ScoreSheet::Section& section = sheet.SectionNamed(name);
            const auto line = section.Lines.find(who.Name);
            if (line != section.Lines.end()) Read(line->second, section, begun);
            begun += static_cast<int>(section.Chords.size());
        }
        for (const Event& event : events) {
            if (event.Begins) last = 0;
            if (event.Word != ".") Play(event);
        }
    }

private:
    struct Event {
        double Start, Length; // beats
        double Velocity;
        std::string_view Word;
        int Up;
        bool Begins; // the first event of a section
    };

    void Read(const ScoreSheet::Line& line, const ScoreSheet::Section& section, int firstBar) {
        const std::size_t bars = section.Chords.size();
        for (std::size_t index = 0; index < bars; ++index)
            for (const ScoreSheet::Step& step : ScoreSheet::StepsOf(line.Bars[index % line.Bars.size()])) {
                const double inside = BarBeats * static_cast<double>(index) + step.Start;
                const double share = inside / (BarBeats * static_cast<double>(bars));
                if (!step.Word.empty())
                    events.push_back({BarBeats * firstBar + inside, step.Length, std::lerp(line.From, line.To, share),
                                      step.Word, section.Up, inside == 0});
                else if (!events.empty())
                    events.back().Length += step.Length;
            }
    }

    void Play(const Event& event) {
        std::string_view word = event.Word;
        const Marks marks(word);
        // The first beat is the loudest, notes between the beats are the softest.
        const double beat = std::fmod(event.Start, BarBeats);
        velocity = event.Velocity + marks.Louder + (beat == 0 ? 6 : beat == 2 ? 3 : beat == std::floor(beat) ? 0 : -5);
        start = course.SecondsAt(event.Start);
        length = course.SecondsAt(event.Start + event.Length) - start;
        bar = event.Start / BarBeats + 1;
        slides = marks.Slides;

        if (word == "D" || word == "U" || word == "X") {
            Strum(word, course.ChordAt(event.Start));
        } else if (word == "C") {
            for (const int key : ChordKeys(event)) Add(key, 0, length * 0.96, velocity);
        } else {
            const int key = who.Plays->IsDrum() && word == "x" ? who.Plays->Lowest : KeyOf(word, event, marks.Octave);
            if (!marks.Rolls) return Add(key, 0, length * 0.96, velocity);
            for (double later = 0; later < length - RollGap / 2; later += RollGap)
                Add(key, later, 0.3, velocity - 20 - 10 * std::sin(Turn / 2 * later / length));
        }
    }

    void Strum(std::string_view way, const Chord& chord) {
        auto strings = Harmony::Ukulele(chord);
        if (way == "U") std::reverse(strings.begin(), strings.end());
        const double softer = way == "D" ? 0 : way == "U" ? 10 : 16;
        for (std::size_t string = 0; string < (way == "U" ? 3 : 4); ++string)
            Add(strings[string], StrumGap * static_cast<double>(string), way == "X" ? 0.035 : length * 0.96,
                velocity - softer + 2.0 * static_cast<double>(string));
    }

    const std::vector<int>& ChordKeys(const Event& event) {
        return voicing = Harmony::Voicing(course.ChordAt(event.Start), who.Low, who.Low + ChordRange, voicing);
    }

    int KeyOf(std::string_view word, const Event& event, int octave) {
        const auto above = [&](int pitch) { return who.Low + ((pitch - who.Low) % 12 + 12) % 12 + 12 * octave; };
        if (word == "L") return ChordKeys(event).front() + 12 * octave;
        if (word == "T") return ChordKeys(event).back() + 12 * octave;
        if (word == "M") return ChordKeys(event)[voicing.size() / 2] + 12 * octave;
        if (word == "<" || word == ">") {
            const int key = above(course.ChordAt(event.Start + event.Length).Bass) + (word == "<" ? -1 : 1);
            return key < who.Plays->Lowest ? key + 12 : key;
        }
        const Chord& chord = course.ChordAt(event.Start);
        if (word[0] >= '1' && word[0] <= '8') return above(chord.Bass) + chord.Degree(word[0] - '0');
        return NoteOf(word) + event.Up;
    }

    // Reads a note such as "f#5". Without a number, it is the one nearest to the previous note.
    int NoteOf(std::string_view word) {
        constexpr std::string_view Letters = "cdefgab";
        constexpr int Keys[] = {0, 2, 4, 5, 7, 9, 11};
        std::string_view rest = word;
        int step = static_cast<int>(std::min(Letters.find(word[0]), Letters.size())), bent = 0, octave = 0;
        rest.remove_prefix(1);
        for (; rest.starts_with('#') || rest.starts_with('b'); rest.remove_prefix(1)) bent += rest[0] == '#' ? 1 : -1;
        const char* end = std::from_chars(rest.data(), rest.data() + rest.size(), octave).ptr;
        if (step == 7 || end != rest.data() + rest.size())
            throw std::runtime_error(fmt::format("\"{}\" is no note (bar {})", word, bar));
        if (rest.empty() && last == 0)
            throw std::runtime_error(fmt::format("{}'s first note needs its octave (bar {})", who.Name, bar));
        if (!rest.empty()) step += 7 * (octave + 1);
        while (rest.empty() && step < last - 3) step += 7;
        last = step;
        return 12 * (step / 7) + Keys[step % 7] + bent;
    }

    // Adds a note that starts `later` seconds after the current step.
    void Add(int key, double later, double lasts, double loud) {
        if (key < who.Plays->Lowest || key > who.Plays->Highest)
            throw std::runtime_error(fmt::format("{} has no key {} (bar {})", who.Name, key, bar));
        const double astray = (who.Late + 0.6 * who.Plays->Loose * luck.Bell()) / 1000;
        const double force = std::clamp(loud + 5 * luck.Bell(), 1.0, 127.0);
        score.Notes.push_back(
            {start + later + astray, std::max(lasts, 0.03), number, key, static_cast<int>(std::lround(force)), slides});
    }

    Score& score;
    const Course& course;
    const std::size_t number;
    const Player& who;
    Chance luck;
    std::vector<Event> events;
    int last = 0; // white key of the previous note, counted from the lowest c
    std::vector<int> voicing;

    // The step that is being played.
    double start = 0, length = 0; // seconds
    double velocity = 0, bar = 0;
    bool slides = false;
};

// Ends each note before the player presses the same key again.
void EndBeforeNext(std::vector<Score::Note>& notes) {
    std::map<std::pair<std::size_t, int>, Score::Note*> before;
    for (Score::Note& note : notes) {
        Score::Note*& same = before[{note.By, note.Key}];
        if (same) same->Length = std::clamp(note.Start - same->Start - 0.004, 0.001, same->Length);
        same = &note;
    }
}
} // namespace

Score::Score(std::string_view text) {
    const ScoreSheet sheet(text);
    const Course course(sheet);
    Band = sheet.Band;
    Bars = course.Bars;
    Seconds = course.SecondsAt(ScoreSheet::BarBeats * Bars);
    for (std::size_t player = 0; player < Band.size(); ++player) Performer(*this, course, player).Play(sheet);
    std::sort(Notes.begin(), Notes.end(), [](const Note& a, const Note& b) { return a.Start < b.Start; });
    EndBeforeNext(Notes);
}
