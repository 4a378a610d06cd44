import Capacitor
import UIKit

class AppViewController: CAPBridgeViewController {
    private let startPicture = UIStoryboard(name: "LaunchScreen", bundle: nil).instantiateInitialViewController()?.view

    override func capacitorDidLoad() {
        bridge?.registerPluginInstance(PhonePlugin())
        webView?.allowsBackForwardNavigationGestures = true
    }

    /// The system takes its start picture away before there is a page: the same one stays over the empty view.
    override func viewDidLoad() {
        super.viewDidLoad()
        guard let picture = startPicture else { return }
        picture.frame = view.bounds
        picture.autoresizingMask = [.flexibleWidth, .flexibleHeight]
        view.addSubview(picture)
        // An app that fails to start shows what it has.
        DispatchQueue.main.asyncAfter(deadline: .now() + 10) { [weak self] in self?.hideStartPicture() }
    }

    func hideStartPicture() {
        startPicture?.removeFromSuperview()
    }
}
