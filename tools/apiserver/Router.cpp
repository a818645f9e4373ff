/*
 * Finds the handler for a request by comparing its path, piece by piece, with the registered
 * routes. On splits each route once, and Ask splits the request the same way, moves the query into
 * the call and runs the first route that fits. Handlers return the fields of a successful answer
 * or throw a Refusal, and Ask turns both into an answer with "ok" in it.
 */
#include "tools/apiserver/Router.h"

#include <algorithm>
#include <charconv>

using namespace Served;

namespace {
// Keeps empty pieces: "/api/save" gives "", "api" and "save". Routes and requests both start with
// that empty piece, so they still line up.
std::vector<std::string> Split(std::string_view text, char at) {
    std::vector<std::string> pieces;
    for (std::size_t end; (end = text.find(at)) != std::string_view::npos; text.remove_prefix(end + 1))
        pieces.emplace_back(text.substr(0, end));
    pieces.emplace_back(text);
    return pieces;
}

// Decodes escaped characters in a URL, such as "%20" for a space.
std::string Unescaped(std::string_view text) {
    std::string plain;
    for (std::size_t at = 0; at < text.size(); ++at) {
        unsigned char byte = 0;
        const char* digits = text.data() + at + 1;
        // Both digits must exist and be hexadecimal. Otherwise the percent sign is kept as it is,
        // so "100%" stays "100%".
        if (text[at] == '%' && at + 2 < text.size()
            && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
            plain += static_cast<char>(byte);
            at += 2;
        } else {
            plain += text[at];
        }
    }
    return plain;
}

// The parts of the path that match the route's "*", or none if the path doesn't fit the route.
std::optional<std::vector<std::string>> Match(const std::vector<std::string>& route,
                                              const std::vector<std::string>& path) {
    if (route.size() != path.size()) return std::nullopt;
    std::vector<std::string> names;
    // A "*" stands for exactly one piece. Decoding happens after the split, so an escaped slash
    // stays inside its piece.
    for (std::size_t step = 0; step < route.size(); ++step)
        if (route[step] == "*")
            names.push_back(Unescaped(path[step]));
        else if (route[step] != path[step])
            return std::nullopt;
    return names;
}
} // namespace

// The route needs one blank between verb and path. Order matters, since Ask tries the routes as
// they were added.
void Router::On(std::string_view route, Handler handler) {
    const std::size_t blank = route.find(' ');
    routes.push_back({std::string(route.substr(0, blank)), Split(route.substr(blank + 1), '/'), std::move(handler)});
}

Answer Router::Ask(Call call) const {
    const std::size_t question = call.Path.find('?');
    if (question != std::string::npos) {
        for (const std::string& pair : Split(std::string_view(call.Path).substr(question + 1), '&')) {
            // A pair without "=" gets an empty value; the limits keep substr within the text. If a
            // name occurs twice, the last value wins.
            const std::size_t equals = std::min(pair.find('='), pair.size());
            call.Query[pair.substr(0, equals)] =
                Unescaped(std::string_view(pair).substr(std::min(equals + 1, pair.size())));
        }
        call.Path.resize(question);
    }

    Refusal refusal{404, "unknown_path"};
    const std::vector<std::string> path = Split(call.Path, '/');
    try {
        for (const Route& route : routes) {
            auto names = Match(route.Path, path);
            if (!names) continue;
            if (route.Verb != call.Verb) {
                // Only remembered, because a later route may have the right verb: PUT /api/save
                // first meets the GET route for the same path.
                refusal = {405, "unknown_verb"};
                continue;
            }
            call.Names = std::move(*names);
            JsonValue::Object body = route.Handle(call);
            body.insert(body.begin(), {"ok", true});
            return {200, std::move(body)};
        }
    } catch (Refusal& thrown) {
        // Replaces a remembered "unknown_verb", as the handler's own reason is more exact.
        refusal = std::move(thrown);
    }
    JsonValue body(std::move(refusal.Details));
    body.Set("ok", false);
    body.Set("reason", std::move(refusal.Reason));
    return {refusal.Status, std::move(body)};
}
