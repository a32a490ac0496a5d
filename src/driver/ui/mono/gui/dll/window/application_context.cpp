#include "window/application_context.h"

#include "foundation/system/scope_guard.h"
#include "script/di/di_container.h"
#include "window/application.h"
#include "window/screen.h"
#include "window/screen_context.h"
#include "window/scripts/screen_scripts.h"

ApplicationContext::ApplicationContext(std::shared_ptr<ScreenContext> context,
                                       std::vector<DIGlobalObjectEntry> objects)
    : context_(std::move(context)), objects_(std::move(objects)) {}

ApplicationContext::~ApplicationContext() = default;

void ApplicationContext::setValue(const std::u16string& name, const std::u16string& value) {
    const std::shared_ptr<Application> application = context_->getApplication();
    if (application && application->setValue(name, value, true))
        notifyPageChanged(context_->getWindow());
}

void ApplicationContext::invoke(const std::u16string& typeName) {
    static const TypePattern commands(u"Command::.*");
    const std::shared_ptr<DIContainer> container = context_->getDIContainer();
    if (!container || !commands.matches(typeName))
        return;
    DIDefinitionSet definitions(container->getRegistry());
    const ScopeGuard release([&definitions] { definitions.release(); });
    definitions.beginUntypedComponent();
    definitions.beginModule(u"command", typeName);
    definitions.endModule();
    definitions.endComponent();
    for (const DIGlobalObjectEntry& object : objects_)
        definitions.addGlobalObject(object);
    definitions.resolve();
    if (const auto command =
            std::dynamic_pointer_cast<Updatable>(definitions.getObject(u"command")))
        command->update();
}

void ApplicationContext::doLua(const std::u16string& uri) {
    runScreenScript(context_, uri);
}
