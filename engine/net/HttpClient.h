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
    float Timeout = 6;                   // timeout in seconds for the whole exchange
    std::size_t LongestAnswer = 8 << 20; // maximum size of the answer in bytes; a longer one is an error
    // Called with the answer's body on the network thread, for work that would hold up a frame.
    std::function<void(std::string_view body)> Digest;
};

struct HttpAnswer {
    int Status = 0; // the HTTP status; 0 when no answer came
    std::string Body;
    std::string Error; // why the answer is incomplete (unreachable, timeout, cut off), else empty
};

// Sends HTTP requests on a thread of its own. Certificates are checked, and redirects are not followed.
//     const HttpAnswer answer = co_await HttpClient::Send({.Url = "https://example.org/news"});
namespace HttpClient {
Task<HttpAnswer> Send(HttpRequest request);
int UnderWay(); // number of requests that still wait for an answer

// Called at the end of the program. Requests that report something get this long to finish; answers are ignored.
void Finish(float seconds);

// For tests: this function answers all requests, and nothing is sent.
using Responder = std::function<Task<HttpAnswer>(HttpRequest)>;
void AnswerWith(Responder responder);

void ResetStatics();
} // namespace HttpClient
