#pragma once

#include "engine/net/HttpClient.h"

#include <curl/curl.h>
#include <memory>

// One HTTP request in progress, with the part of the answer received so far.
class HttpExchange {
public:
    HttpExchange(int number, HttpRequest sent);

    const int Number; // the request's number, which identifies it on the main thread
    CURL* Handle() const { return handle.get(); }
    bool OnlyAsks() const { return request.Verb == "GET"; }

    // Called when the exchange has ended, successfully or not. Returns the answer.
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
    // Must be the last member, so that the request ends before the data that it uses is destroyed.
    std::unique_ptr<CURL, Close> handle;
};
