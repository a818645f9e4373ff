#pragma once

#include "engine/base/Task.h"

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

struct HttpRequest {
    std::string Verb = "GET";
    std::string Url;
    std::vector<std::pair<std::string, std::string>> Headers;
    std::optional<std::string> Body;
    float Timeout = 6;                   // seconds for the whole exchange
    std::size_t LongestAnswer = 8 << 20; // bytes; more is an error
    // Runs where the answer arrives, not on the main thread: for what would hold up a frame.
    std::function<void(std::string_view body)> Digest;
};

struct HttpAnswer {
    int Status = 0; // 0 when none came
    std::string Body;
    std::string Error; // why there is no whole answer: nobody there, too late, cut off. Else empty
};

// Asks servers, on a thread of its own. Certificates are checked and redirects are not followed.
//     const HttpAnswer answer = co_await HttpClient::Send({.Url = "https://example.org/news"});
namespace HttpClient {
Task<HttpAnswer> Send(HttpRequest request);
int UnderWay(); // requests without an answer yet

// The program ends: what tells a server something gets this long, and nobody hears the answers.
void Finish(float seconds);

// Tests answer by themselves; nothing is sent then.
using Responder = std::function<Task<HttpAnswer>(HttpRequest)>;
void AnswerWith(Responder responder);

void ResetStatics();
} // namespace HttpClient
