/*
 * Pairs an amount with its currency as a small value type that can be compared and created at
 * compile time.
 */
#pragma once

enum class UiIcon;

enum class Currency { Damla, Kristal };

struct Price {
    ::Currency Currency = ::Currency::Damla;
    int Amount = 0; // a price of 0 or less means free

    static constexpr Price Damla(int amount) { return {::Currency::Damla, amount}; }
    static constexpr Price Kristal(int amount) { return {::Currency::Kristal, amount}; }
    bool IsFree() const { return Amount <= 0; }
    UiIcon Icon() const;
    // Compares both fields, so two free prices in different currencies are not equal.
    bool operator==(const Price&) const = default;
};
