#pragma once
// Receipts: what a player was shown of his money during a ride, sum by sum, as he read it on buttons and papers. At the
// end it says where they don't add up, neither among each other nor with what is in the wallet.
//
//   receipts.Begin(cash);
//   receipts.Add(ReceiptKind::Paid, "a wash", "8,000");
//   for (const std::string& fault : receipts.FindFaults(endScreen, cashAfterwards)) { ... }

#include "engine/core/Enum.h"

#include <string>
#include <string_view>
#include <vector>

namespace devtools {

// Paid and Given: on the spot. Charged: taken from the ride's pay. Earned: added to it.
GAME_ENUM(ReceiptKind, int, Paid, Given, Charged, Earned)

struct Receipt {
    ReceiptKind kind = ReceiptKind::Paid;
    std::string what;
    int amount = 0;
};

// The end screen's lines, without signs.
struct ShownPay {
    int income = 0;
    int extraIncome = 0;
    int expenses = 0;
    int penalty = 0;
    int collected = 0; // on the button
};

class Receipts {
public:
    // "8,000", "-300" and "Collect 1,25,400" are read as 8000, 300 and 125400.
    static int Read(std::string_view shown);

    void Begin(int cash);
    void Add(ReceiptKind kind, std::string what, std::string_view shown);
    // Some of what the ride has earned or cost was shown before this began.
    void MarkIncomplete() { _isComplete = false; }

    const std::vector<Receipt>& GetAll() const { return _receipts; }
    int GetSum(ReceiptKind kind) const;

    // In words; none when all is well.
    std::vector<std::string> FindFaults(const ShownPay& pay, int cash) const;

private:
    std::vector<Receipt> _receipts;
    int _cashBefore = 0;
    bool _isComplete = true;
};

} // namespace devtools
