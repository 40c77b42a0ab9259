#pragma once

namespace garage {
struct GarageSaveItem;
}

namespace jobs {

struct JobLevelData;

// What a contract pays when it is driven in this bus. The job promises what the plainest one of its class earns.
int GetContractPay(const JobLevelData& job, const garage::GarageSaveItem& bus);

} // namespace jobs
