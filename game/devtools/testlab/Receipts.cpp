#include "game/devtools/testlab/Receipts.h"

#include "engine/core/Format.h"

#include <algorithm>
#include <cctype>

using engine::Format;

namespace devtools {

int Receipts::Read(std::string_view shown) {
    int amount = 0;
    for (const char letter : shown) {
        if (std::isdigit(static_cast<unsigned char>(letter))) {
            amount = 10 * amount + (letter - '0');
        }
    }
    return amount;
}

void Receipts::Begin(int cash) {
    _receipts.clear();
    _cashBefore = cash;
    _isComplete = true;
}

void Receipts::Add(ReceiptKind kind, std::string what, std::string_view shown) {
    _receipts.push_back({kind, std::move(what), Read(shown)});
}

int Receipts::GetSum(ReceiptKind kind) const {
    int sum = 0;
    for (const Receipt& receipt : _receipts) {
        sum += receipt.kind == kind ? receipt.amount : 0;
    }
    return sum;
}

std::vector<std::string> Receipts::FindFaults(const ShownPay& pay, int cash) const {
    std::vector<std::string> faults;
    const auto compare = [&faults](const char* what, int shown, int found) {
        if (shown != found) {
            faults.push_back(Format("{0}: the receipts say {1}, and it is {2}", what, shown, found));
        }
    };
    if (_isComplete) {
        compare("what was earned on the way", GetSum(ReceiptKind::Earned), pay.extraIncome);
        compare("what the road has cost", GetSum(ReceiptKind::Charged), pay.expenses);
    }
    compare("the pay", std::max(pay.income + pay.extraIncome - pay.expenses - pay.penalty, 0), pay.collected);
    compare("the wallet", _cashBefore - GetSum(ReceiptKind::Paid) + GetSum(ReceiptKind::Given) + pay.collected, cash);
    return faults;
}

} // namespace devtools
