#pragma once

#include "engine/net/HttpClient.h"

#include <curl/curl.h>
#include <memory>

// One request on its way, and what has come back of the answer.
class HttpExchange {
public:
    HttpExchange(int number, HttpRequest sent);

    const int Number; // by which the main thread knows it
    CURL* Handle() const { return handle.get(); }
    bool OnlyAsks() const { return request.Verb == "GET"; }

    // It is over, well or badly.
    HttpAnswer Finish(CURLcode outcome);

private:
    static int Depart(void* exchange, char*, char*, int, int);
    static std::size_t Receive(const char* bytes, std::size_t size, std::size_t count, void* exchange);
    void SetHeaders();

    struct Close {
        void operator()(CURL* open) const { curl_easy_cleanup(open); }
        void operator()(curl_slist* list) const { curl_slist_free_all(list); }
    };
    HttpRequest request;
    std::string body;
    int departures = 0;
    char error[CURL_ERROR_SIZE] = "";
    std::unique_ptr<curl_slist, Close> headers;
    std::unique_ptr<CURL, Close> handle; // the first to go: it uses what stands above
};
