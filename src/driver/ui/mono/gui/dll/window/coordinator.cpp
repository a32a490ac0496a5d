#include "window/coordinator.h"

#include "window/application.h"

template <class Operation>
void Coordinator::run(Operation operation) try {
    const std::shared_ptr<Coordinator> self = weak_from_this().lock();
    operation();
} catch (...) {
}

void Coordinator::initialize() {
    run([this] { onInitialize(); });
}

void Coordinator::update() {
    run([this] { onUpdate(); });
}

void Coordinator::refresh() {
    run([this] { onRefresh(); });
}

void Coordinator::restoreDefaults() {
    run([this] { onRestoreDefaults(); });
}

void Coordinator::updateAvailability() {
    run([this] { onUpdateAvailability(); });
}

void Coordinator::registerObserver() {
    run([this] {
        if (application_)
            application_->addObserver(shared_from_this());
    });
}

void Coordinator::refreshAllScreens() {
    if (application_)
        application_->updateAll(false);
}
