#include "engine/net/HttpExchange.h"

#include "engine/base/Log.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
// Seconds for which an idle connection is reused. Many servers close it after a minute, and a request sent at that very
// moment would fail.
constexpr long LongestRest = 50;
} // namespace

HttpExchange::HttpExchange(int number, HttpRequest sent)
    : Number(number), request(std::move(sent)), handle(curl_easy_init()) {
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(handle.get(), option, value); };
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_URL, request.Url.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_TIMEOUT_MS, static_cast<long>(std::max(request.Timeout, 0.001f) * 1000));
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L); // resolving a host name must not delay the end of the program
    set(CURLOPT_ERRORBUFFER, error);
    set(CURLOPT_MAXAGE_CONN, LongestRest);
    set(CURLOPT_PREREQFUNCTION, &Depart);
    set(CURLOPT_PREREQDATA, this);
    set(CURLOPT_WRITEFUNCTION, &Receive);
    set(CURLOPT_WRITEDATA, this);
    if (request.Body) {
        set(CURLOPT_POSTFIELDS, request.Body->c_str());
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.Body->size()));
    }
    set(CURLOPT_CUSTOMREQUEST, request.Verb.c_str());
    SetHeaders();
}

void HttpExchange::SetHeaders() {
    const auto add = [this](const std::string& line) {
        curl_slist* longer = curl_slist_append(headers.get(), line.c_str());
        headers.release();
        headers.reset(longer);
    };
    for (const auto& [name, value] : request.Headers) {
        std::string line = fmt::format("{}: {}", name, value);
        // Removes line breaks and other control characters from a header.
        std::erase_if(line, [](unsigned char letter) { return letter < ' ' || letter == 127; });
        add(line);
    }
    if (request.Body) {
        add("Expect:"); // sends long bodies without asking the server first
        const auto isType = [](const auto& header) { return header.first == "Content-Type"; };
        if (std::ranges::none_of(request.Headers, isType)) add("Content-Type:");
    }
    curl_easy_setopt(handle.get(), CURLOPT_HTTPHEADER, headers.get());
}

// Called whenever the request is about to be sent. When the server has silently closed a reused connection, the library
// sends the request again on a new one. But the server may have received it the first time, and some requests must not
// take effect twice. So only GET requests are repeated, and only once.
int HttpExchange::Depart(void* traveller, char*, char*, int, int) {
    auto& exchange = *static_cast<HttpExchange*>(traveller);
    const int most = exchange.OnlyAsks() ? 2 : 1;
    return ++exchange.departures > most ? CURL_PREREQFUNC_ABORT : CURL_PREREQFUNC_OK;
}

std::size_t HttpExchange::Receive(const char* bytes, std::size_t size, std::size_t count, void* receiver) {
    auto& exchange = *static_cast<HttpExchange*>(receiver);
    if (exchange.body.size() + size * count > exchange.request.LongestAnswer) return CURL_WRITEFUNC_ERROR;
    exchange.body.append(bytes, size * count);
    return size * count;
}

HttpAnswer HttpExchange::Finish(CURLcode outcome) {
    HttpAnswer answer{.Body = std::move(body)};
    long status = 0;
    curl_easy_getinfo(handle.get(), CURLINFO_RESPONSE_CODE, &status);
    answer.Status = static_cast<int>(status);
    if (outcome == CURLE_ABORTED_BY_CALLBACK)
        answer.Error = "the connection was cut";
    else if (outcome != CURLE_OK)
        answer.Error = *error ? error : curl_easy_strerror(outcome);
    if (request.Digest) {
        try {
            request.Digest(answer.Body);
        } catch (...) {
            Log::Exception("[Http]");
        }
    }
    return answer;
}
